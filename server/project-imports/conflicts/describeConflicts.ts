/*
 * Gathers what a user needs to resolve the conflicts of an import: the conflicts with their
 * possible decisions, and the POPs, cables and free positions to choose from. One survey of the
 * draft supplies the model, ids and cell texts to all functions here, so that the parts of the
 * result describe the same state. `describeConflict` joins the rule, place, tubes and source cells
 * of an issue. The positions from `listFreeSlots` are the ones that `checkAssignments` searches
 * when tubes are assigned.
 */
import type { ImportCable, ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type {
  ConflictSet,
  DecisionKind,
  FreeEvsSlot,
  UniversalConflict,
} from '../../../src/core/contracts/importWorkbook.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { describeEvsUnits } from '../engineering/describeEvs.ts';
import { findDeferrals, findingId, letterIn, placesOf, ruleOf } from '../findings.ts';
import { findTubes } from '../findTubes.ts';
import type { FullImport } from '../modelOf.ts';
import { type Survey, surveyOf } from '../Survey.ts';
import type { IssueLanguage } from '../writeIssue.ts';

/** Returns the conflicts that the user has to resolve in an import, and the objects to choose from. */
export function describeConflicts(draft: FullImport, language: IssueLanguage): ConflictSet {
  const survey = surveyOf(draft, language);
  const { model, idOf } = survey;
  // Found by finding id, like the conflicts. A deferred conflict stays in the list and merely
  // carries the reason for its deferral.
  const deferrals = findDeferrals(draft.changes);
  const conflicts = model.issues
    .filter(({ requiresResolutionBeforeApply }) => requiresResolutionBeforeApply)
    .map((issue) => describeConflict(survey, issue, deferrals.get(findingId(issue))));
  const freeEvsSlots = listFreeSlots(survey);
  const [pop, ...otherPops] = model.pops;
  // True for exactly one POP. With none or several, the result has no `singlePopId` and no
  // `singlePopLabel`.
  const isSingle = pop !== undefined && otherPops.length === 0;
  return {
    isUniversal: true,
    multiPopBlocked: otherPops.length > 0,
    detectedPops: model.pops.map(({ key, designation, physicalType, address }) => {
      return { id: idOf(key), number: designation, physicalType, ...(address && { address }) };
    }),
    ...(isSingle && { singlePopLabel: pop.designation, singlePopId: idOf(pop.key) }),
    summary: { totalConflicts: conflicts.length, freeEvsSlotCount: freeEvsSlots.length },
    conflicts,
    freeEvsSlots,
    cablesCatalog: model.cables.map(({ key, cableDesignation, rezizCount, endA }) => {
      // Only the first end counts, as in `isPossible`, so a cable that merely ends at a POP isn't
      // marked as a POP cable.
      return { id: idOf(key), designation: cableDesignation, rezizCount, isPopCable: endA.kind === 'POP' };
    }),
  };
}

function describeConflict(survey: Survey, issue: ImportIssue, reason: string | undefined): UniversalConflict {
  const { category, decisions } = ruleOf(issue);
  const { cable, tubes, isActive } = findTubes(survey, issue);
  const place = survey.placeOf(issue);
  const sourceRows = listSourceRows(survey, issue);
  return {
    conflictId: findingId(issue),
    objectLabel: place?.label ?? issue.lineage?.sheet ?? '',
    address: place?.address,
    category,
    deferred: reason === undefined ? undefined : { reason },
    cableLabel: cable?.cableDesignation,
    cableId: cable && survey.idOf(cable.key),
    tubes,
    originalValue: sourceRows[0]?.currentValue ?? '',
    problemCode: issue.code,
    problemDetail: issue.message,
    technicalIds: [issue.objectKey ?? [], issue.affectedObjects ?? []].flat(),
    sourceRows,
    allowedActions: decisions.filter((kind) => isPossible(kind, cable, tubes)),
    suggestedReserveStatus: isActive ? 'ACTIVE' : 'RESERVE',
  };
}

/** Whether a decision is possible. Tubes can't be kept or spliced while the rows don't identify them correctly. */
function isPossible(kind: DecisionKind, cable: ImportCable | undefined, tubes: readonly number[]): boolean {
  if (kind !== 'SET_RESERVE_NO_POP' && kind !== 'ASSIGN_POP_SPLICE') return true;
  // The length has to be checked as well, because `every` is true for an empty list. If a cable
  // has 3 tubes and a row names tube 4, neither decision is offered.
  const isKnown = cable !== undefined && tubes.length > 0 && tubes.every((tube) => tube <= cable.tubeCount);
  // Keeping tubes as a reserve works for any cable, whereas a position in an EVS requires a cable
  // that begins at the POP.
  return isKnown && (kind === 'SET_RESERVE_NO_POP' || cable.endA.kind === 'POP');
}

function listSourceRows(survey: Survey, issue: ImportIssue): UniversalConflict['sourceRows'] {
  const column = letterIn(issue);
  // If the issue names no column, its rows are still listed, but without a column and with an
  // empty value.
  return placesOf(issue).map((place) => ({
    ...place,
    ...(column && { column }),
    currentValue: column ? survey.textAt(place, column) : '',
  }));
}

/** Lists the free positions, each with the cables that already use the same EVS. */
export function listFreeSlots(survey: Survey): FreeEvsSlot[] {
  const { model, evsUses, idOf } = survey;
  const [pop] = model.pops;
  // Uses without a unit have no id to be grouped by, so the lookup by EVS id below doesn't find
  // them.
  const usesByUnit = groupBy(evsUses, ({ unit }) => unit && idOf(unit.key));
  return describeEvsUnits(survey).flatMap(({ id, evsNumber, slots }) => {
    // Only spliced uses that have a cable count, since the empty array makes `flatMap` drop the
    // others. The set lists a cable once, even if three of its tubes are spliced in this EVS.
    const cables = new Set(usesByUnit.get(id)?.flatMap(({ cable, isSpliced }) => (isSpliced && cable) || []));
    const owners = [...cables].map(({ key, cableDesignation }) => ({ id: idOf(key), cableDesignation }));
    const free = slots.filter(({ occupied }) => !occupied);
    // The owners belong to the EVS as a whole, so each of its free positions gets the same cables.
    // `checkAssignments` compares them with the chosen cable to decide whether a confirmation is
    // needed.
    return free.map(({ cassetteNumber, positionCode, rezizStart, rezizEnd }) => ({
      popId: pop ? idOf(pop.key) : '',
      evsId: id,
      ...{ evsNumber, cassetteNumber, positionCode, rezizStart, rezizEnd },
      occupiedByCableIds: owners.map((owner) => owner.id),
      occupiedByCables: owners.map(({ cableDesignation }) => cableDesignation),
    }));
  });
}
