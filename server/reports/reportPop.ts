import type { ReportedPop } from '../../src/core/contracts/periodReport.ts';
import { found } from '../Refusal.ts';
import type { PopRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedKvzId } from '../records/reachedKvzId.ts';
import type { Store } from '../Store.ts';
import { spliceViews } from '../views/spliceViews.ts';
import { measuredCables, type WorkHere } from './measuredCables.ts';
import { hasBecome } from './readWork.ts';

export function reportPop(store: Store, project: ProjectRecord, pop: PopRecord, here: WorkHere): ReportedPop {
  const { work } = here;
  const completed = new Set(work.splices.map(({ id }) => id));
  const splices = spliceViews(store, project, pop.id).filter(({ id }) => completed.has(id));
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
      evsSpliceDetailsInPeriod: splices.map(
        ({ evs, cassette, position, sourceCable, sourceCableId, sourceTube }) => ({
          evsNumber: evs,
          cassetteNumber: cassette,
          positionCode: position,
          sourceCable: sourceCable ?? '',
          sourceTube: sourceTube ?? '?',
          kvzId: reachedKvzId(found(project.cables.get(sourceCableId ?? ''))),
        }),
      ),
      cablesMeasuredInPeriod: measuredCables(here),
      photosAdded: work.photosAdded,
      commentsAdded: work.commentsAdded,
    },
  };
}
