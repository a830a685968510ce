/*
 * Describes one Muffe in the report, with the work done in the period and what is left. Splices
 * come from a splice plan or, without one, from directions that are marked as spliced as a whole;
 * both end up in the same lists and counts. Completed work also includes directions that have
 * since been removed, while the remaining work only considers the current ones. As for the other
 * objects, completed work is read from the log and remaining work from the present state.
 */
import type { MuffeCableWork } from '../../src/core/contracts/muffe.ts';
import type { ReportedMuffe } from '../../src/core/contracts/periodReport.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { nameTube } from '../../src/core/display/nameTube.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { found } from '../Refusal.ts';
import { findCable } from '../records/findCable.ts';
import { nameCable } from '../records/nameCable.ts';
import type { CableRecord, DirectionRecord, FormerDirectionRecord, MuffeRecord } from '../records/network.ts';
import { oppositePoint } from '../records/oppositePoint.ts';
import type { AssignmentRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { describePoint } from '../views/describePoint.ts';
import { directionView, muffeView } from '../views/muffeView.ts';
import { spliceViews } from '../views/spliceViews.ts';
import { describeTube } from './describeTube.ts';
import { measuredCables, openAtCables, type WorkHere } from './measuredCables.ts';
import { doneSplices, hasBecome, newNumber, type ObjectWork } from './readWork.ts';

export function reportMuffe(
  store: Store,
  project: ProjectRecord,
  muffe: MuffeRecord,
  here: WorkHere,
): ReportedMuffe {
  const { work } = here;
  const view = muffeView(store, project, muffe);
  const directions = muffe.works.map((direction) => directionView(store, project, muffe, direction));
  // Without a plan, each direction is spliced as a whole. A Muffe for houses has nothing to splice.
  const unplanned = view.activeSplicePlanId === null && !muffe.isHouseDistribution ? directions : [];
  // The splices of the active plan. With a plan `unplanned` is empty, so a direction isn't counted
  // again in addition to its splices.
  const splices = spliceViews(store, project, muffe.id);
  const directionsEver = listDirectionsEver(project, muffe);
  const done = listDone(project, directionsEver, work);
  // Has one entry for each open splice: the direction it leads to. The entry is undefined if no
  // direction has the target cable, but it stays in the list, so the splice still counts as
  // remaining.
  const open = [
    ...splices
      .filter(({ progress }) => !progress.completed)
      .map(({ targetCableId }) => directions.find(({ connectionId }) => connectionId === targetCableId)),
    ...unplanned.filter(({ spliced }) => !spliced),
  ];
  // A Muffe with six planned splices has a total of 6, and with 3 of them open, 3 are completed.
  // Without a plan, two directions give a total of 2.
  const total = splices.length + unplanned.length;
  // Undefined unless the number changed in the period, in which case it takes precedence over the
  // current one.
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
        directionsEver.flatMap(({ id, cable }) => {
          // The log's values are stored under the direction's id followed by the name, so lengths
          // of different directions stay apart.
          const lengthMeters = newNumber(work, `${id}cableLength`);
          // Leaves out directions whose length is the same as before the period or was cleared.
          if (lengthMeters === undefined) return [];
          return { cableId: cable.id, cableName: nameCable(cable), lengthMeters };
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

/**
 * Without a plan, each direction was spliced as a whole. If a plan was added later, its splices are listed instead.
 */
function listDone(
  project: ProjectRecord,
  directions: readonly DirectionEver[],
  work: ObjectWork,
): DoneSplice[] {
  // Uses the splices in the log, not those of the active plan, so splices of a replaced or
  // withdrawn plan are included.
  const splices = doneSplices(work);
  // Directions whose cable contains one of these tubes are left out below. Otherwise the same work
  // would count as a whole direction and again as single splices.
  const tubeIds = new Set(splices.flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId]));
  return [
    ...splices.map((splice) => describeSplice(project, splice)),
    ...directions
      .filter(({ id }) => hasBecome(work, `${id}legacySpliced`, true))
      .filter(({ cable }) => !cable.tubeIds.some((tubeId) => tubeIds.has(tubeId)))
      .map((direction) => describeDirection(project, direction)),
  ];
}

function describeSplice(
  project: ProjectRecord,
  { sourceTubeId, targetTubeId }: AssignmentRecord,
): DoneSplice {
  const source = describeTube(project, sourceTubeId);
  // The target tube is required here, because the label is made from its cable and number.
  const target = describeTube(project, found(targetTubeId));
  return {
    sourceCable: source.cableName,
    sourceTube: source.number,
    kvzId: source.kvzId,
    targetLabel: `${target.cableName} · ${nameTube(target.number, target, 'target')}`,
  };
}

/**
 * Gives a whole direction the same form as a single splice, so both fit into one list. A question
 * mark stands in for a missing tube number, and `kvzId` is only set if the direction leads to a
 * KVz.
 */
function describeDirection(project: ProjectRecord, { cable, bd, target }: DirectionEver): DoneSplice {
  return {
    sourceCable: nameCable(cable),
    sourceTube: bd || '?',
    kvzId: target.kind === 'Kvz' ? target.id : null,
    targetLabel: describePoint(project, target).label,
  };
}

/**
 * A present or former direction together with its cable and the point it leads to.
 */
interface DirectionEver extends FormerDirectionRecord {
  readonly cable: CableRecord;
}

/** Includes directions whose cable was removed, since work on them still counts. */
function listDirectionsEver(
  project: ProjectRecord,
  { id, works, formerWorks }: MuffeRecord,
): DirectionEver[] {
  // Stops with a refusal rather than leaving out a direction whose cable can't be found.
  const cableOf = ({ cableId }: DirectionRecord) => found(findCable(project, cableId));
  return [
    ...works.map((direction) => {
      // For current directions the target is derived from the cable, as its end opposite this
      // Muffe. Former directions already contain their target.
      const cable = cableOf(direction);
      return { ...direction, cable, target: oppositePoint(cable, id) };
    }),
    ...formerWorks.map((direction) => ({ ...direction, cable: cableOf(direction) })),
  ];
}

/**
 * Uses the line's identifier if the direction has no physical cable with a designation.
 */
function cableNameOf({ physicalCable, connection }: MuffeCableWork): string {
  return physicalCable?.cableDesignation ?? connection.lineIdentifier;
}
