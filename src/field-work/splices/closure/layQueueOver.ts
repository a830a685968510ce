import type { LatestFieldOperation } from '../../../offline/queue/findLatestIn.ts';
import { countRows } from './countRows.ts';
import type { DestinationCard, MuffeSpliceModel, SpliceRow } from './MuffeSpliceModel.ts';
import { readSpliceState, type SpliceState } from './readSpliceState.ts';

const latestModels = new WeakMap<MuffeSpliceModel, MuffeSpliceModel>();

/**
 * Applies queued changes to the model of a closure. As long as the package stays the same, cards and rows without a
 * change keep their reference, so that marking a splice rerenders nothing else.
 */
export function layQueueOver(packaged: MuffeSpliceModel, latest: LatestFieldOperation): MuffeSpliceModel {
  const known = latestModels.get(packaged) ?? packaged;
  const changed = new Map<SpliceRow, SpliceRow>();
  for (const row of known.allAssignments) {
    const next = readSpliceState(row.raw, latest);
    if (!isSameState(row, next)) changed.set(row, { ...row, ...next });
  }
  const model = changed.size > 0 ? replaceRows(known, changed) : known;
  latestModels.set(packaged, model);
  return model;
}

function isSameState(a: SpliceState, b: SpliceState): boolean {
  return (
    a.state === b.state &&
    a.localPending === b.localPending &&
    a.waitingOperationId === b.waitingOperationId &&
    a.blockedReason === b.blockedReason
  );
}

function replaceRows(model: MuffeSpliceModel, changed: ReadonlyMap<SpliceRow, SpliceRow>): MuffeSpliceModel {
  const renew = (rows: readonly SpliceRow[]) =>
    rows.some((row) => changed.has(row)) ? rows.map((row) => changed.get(row) ?? row) : rows;
  function renewGroup<Group extends { readonly assignments: readonly SpliceRow[] }>(group: Group): Group {
    const assignments = renew(group.assignments);
    return assignments === group.assignments ? group : { ...group, assignments };
  }
  function renewCard(card: DestinationCard): DestinationCard {
    const renewed = renewGroup(card);
    if (renewed === card) return card;
    const cables = card.cables.map((cable) => ({
      ...renewGroup(cable),
      sourceGroups: cable.sourceGroups.map(renewGroup),
    }));
    return { ...renewed, cables };
  }
  const allAssignments = renew(model.allAssignments);
  return {
    ...model,
    incoming: model.incoming.map(renewGroup),
    destinationCards: model.destinationCards.map(renewCard),
    unmappedAssignments: renew(model.unmappedAssignments),
    allAssignments,
    summary: { ...countRows(allAssignments), reserveCount: model.summary.reserveCount },
  };
}
