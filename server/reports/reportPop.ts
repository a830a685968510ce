/*
 * Turns one POP and the work done at it in the reported period into an entry of the report. The
 * finished splices are taken from that work once and feed both the count and the list of details,
 * in which each splice is resolved to its EVS, cassette, position and source tube.
 */
import type { ReportedPop } from '../../src/core/contracts/periodReport.ts';
import { findPosition } from '../records/findPlan.ts';
import type { PopRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describeTube } from './describeTube.ts';
import { measuredCables, type WorkHere } from './measuredCables.ts';
import { doneSplices, hasBecome } from './readWork.ts';

export function reportPop(project: ProjectRecord, pop: PopRecord, here: WorkHere): ReportedPop {
  const { work } = here;
  const splices = doneSplices(work);
  return {
    id: pop.id,
    designation: pop.designation,
    physicalType: pop.physicalType,
    address: pop.address ?? '',
    lastActivityAt: work.lastActivityAt,
    completedWorkOnly: {
      installationCompletedInPeriod: hasBecome(work, 'installationCompleted', true),
      installationCompleted: pop.installationCompleted,
      splicesCompletedInPeriod: splices.length,
      evsSpliceDetailsInPeriod: splices.map((splice) => {
        // Each of the three may be missing. Its field is then undefined, but the splice keeps its
        // entry, so the list stays as long as splicesCompletedInPeriod.
        const { evs, cassette, position } = findPosition(project, splice);
        const { cableName, number } = describeTube(project, splice.sourceTubeId);
        return {
          evsNumber: evs?.number,
          cassetteNumber: cassette?.number,
          positionCode: position?.code,
          sourceCable: cableName,
          sourceTube: number,
        };
      }),
      cablesMeasuredInPeriod: measuredCables(here),
      photosAdded: work.photosAdded,
      commentsAdded: work.commentsAdded,
    },
  };
}
