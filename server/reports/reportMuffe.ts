import type { MuffeCableWork } from '../../src/core/contracts/muffe.ts';
import type { ReportedMuffe } from '../../src/core/contracts/periodReport.ts';
import type { WorkAssignment } from '../../src/core/contracts/work.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { found } from '../Refusal.ts';
import type { MuffeRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedKvzId } from '../records/reachedKvzId.ts';
import type { Store } from '../Store.ts';
import { directionView, muffeView } from '../views/muffeView.ts';
import { nameSplicedTube } from '../views/nameSplicedTube.ts';
import { spliceViews } from '../views/spliceViews.ts';
import { measuredCables, openAtCables, type WorkHere } from './measuredCables.ts';
import { hasBecome, newNumber } from './readWork.ts';

export function reportMuffe(
  store: Store,
  project: ProjectRecord,
  muffe: MuffeRecord,
  here: WorkHere,
): ReportedMuffe {
  const { work } = here;
  const view = muffeView(store, project, muffe);
  const directions = muffe.works.map((direction) => directionView(store, project, muffe, direction));
  // Without a plan, each direction is spliced as a whole. A closure for houses has nothing to splice.
  const unplanned = view.activeSplicePlanId === null && !muffe.isHouseDistribution ? directions : [];
  const splices = spliceViews(store, project, muffe.id);
  const completed = new Set(work.splices.map(({ id }) => id));
  const done = [
    ...splices.filter(({ id }) => completed.has(id)).map((splice) => describeSplice(project, splice)),
    ...directions
      .filter(
        ({ id, splicingSource }) =>
          splicingSource === 'LEGACY' && hasBecome(work, `${id}legacySpliced`, true),
      )
      .map(describeDirection),
  ];
  const open = [
    ...splices
      .filter(({ progress }) => !progress.completed)
      .map(({ targetCableId }) => directions.find(({ connectionId }) => connectionId === targetCableId)),
    ...unplanned.filter(({ spliced }) => !spliced),
  ];
  const total = splices.length + unplanned.length;
  const installedThen = newNumber(work, 'installedCassettes');
  return {
    id: muffe.id,
    designation: muffe.designation,
    address: view.schacht.address,
    status: view.status,
    lastActivityAt: work.lastActivityAt,
    doneInPeriod: {
      splicesCompletedInPeriod: done.length,
      spliceDetailsInPeriod: done,
      checklistCompletedInPeriod: muffe.checklist
        .map(({ code }) => code)
        .filter((code) => hasBecome(work, code, true)),
      installedCassettes: installedThen ?? muffe.installedCassettes,
      cassettesUpdatedInPeriod: installedThen !== undefined,
      cablesMeasuredInPeriod: measuredCables(
        here,
        directions.flatMap((direction) => {
          const lengthMeters = newNumber(work, `${direction.id}cableLength`);
          if (lengthMeters === undefined) return [];
          return { cableId: direction.connectionId, cableName: cableNameOf(direction), lengthMeters };
        }),
      ),
      photosAdded: work.photosAdded,
      commentsAdded: work.commentsAdded,
    },
    remainingWork: {
      isFullyCompleted: view.status === 'COMPLETED',
      splicesRemaining: open.length,
      splicesCompletedTotal: total - open.length,
      splicesTotal: total,
      remainingDirections: [...groupBy(open, (direction) => direction?.target.label ?? '')]
        .map(([directionLabel, { length }]) => ({ directionLabel, remainingSplices: length }))
        .sort((a, b) => naturalCompare(a.directionLabel, b.directionLabel)),
      remainingChecklistItems: [
        ...muffe.checklist.filter((item) => !item.completed).map(({ code }) => code),
        ...(muffe.installedCassettes === null ? ['CASSETTES_CHOICE'] : []),
      ],
      ...openAtCables(
        directions.filter(({ cableLength }) => cableLength === null).map(cableNameOf),
        directions.flatMap(({ issues }) => issues),
      ),
    },
  };
}

type DoneSplice = ReportedMuffe['doneInPeriod']['spliceDetailsInPeriod'][number];

function describeSplice(project: ProjectRecord, splice: WorkAssignment): DoneSplice {
  const { sourceCable, sourceCableId, sourceTube, targetCable } = splice;
  return {
    sourceCable: sourceCable ?? '',
    sourceTube: sourceTube ?? '?',
    kvzId: reachedKvzId(found(project.cables.get(sourceCableId ?? ''))),
    targetLabel: `${targetCable ?? ''} · ${nameSplicedTube(project, splice, 'target')}`,
  };
}

function describeDirection(direction: MuffeCableWork): DoneSplice {
  return {
    sourceCable: cableNameOf(direction),
    sourceTube: direction.bd || '?',
    kvzId: direction.target.type === 'KVZ' ? direction.target.id : null,
    targetLabel: direction.target.label,
  };
}

function cableNameOf({ physicalCable, connection }: MuffeCableWork): string {
  return physicalCable?.cableDesignation ?? connection.lineIdentifier;
}
