import type { WorkPackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { findAppended } from '../queue/findAppended.ts';
import { findRefusedChains } from '../queue/findRefusedChains.ts';
import { snapshotIssuedAt } from './snapshotIssuedAt.ts';

interface Selection {
  readonly queue: readonly QueuedOperation[];
  readonly refused: ReadonlySet<string>;
  readonly selected: readonly QueuedOperation[];
}
const latestSelections = new WeakMap<WorkPackage, Selection>();
const NOTHING_SELECTED: Selection = { queue: [], refused: new Set(), selected: [] };

/**
 * The queued operations whose change the package doesn't contain yet, ordered by `localSequence`. Excludes refused
 * ones and those that depend on them. If the queue has only grown since the last call, only its new part is
 * processed.
 */
export function selectPackageOperations(
  workPackage: WorkPackage,
  queue: readonly QueuedOperation[],
): readonly QueuedOperation[] {
  const known = latestSelections.get(workPackage) ?? NOTHING_SELECTED;
  if (known.queue === queue) return known.selected;
  const added = findAppended(known.queue, queue);
  const selection = added
    ? continueSelection(workPackage, known, queue, added)
    : continueSelection(workPackage, NOTHING_SELECTED, queue, queue);
  latestSelections.set(workPackage, selection);
  return selection.selected;
}

function continueSelection(
  workPackage: WorkPackage,
  known: Selection,
  queue: readonly QueuedOperation[],
  added: readonly QueuedOperation[],
): Selection {
  const ofPackage = added
    .filter(({ wire }) => wire.projectId === workPackage.project.id && wire.userId === workPackage.user.id)
    .sort((a, b) => a.localSequence - b.localSequence);
  const refused = findRefusedChains(ofPackage, known.refused);
  const selected = ofPackage.filter(
    (operation) =>
      !refused.has(operation.wire.operationId) &&
      operation.wire.operationType !== 'KVZ_READY' &&
      (operation.syncStatus !== 'SYNCED' || isNewerThanData(operation, workPackage)),
  );
  return {
    queue,
    refused,
    selected: selected.length > 0 ? [...known.selected, ...selected] : known.selected,
  };
}

function isNewerThanData({ wire, serverResult }: QueuedOperation, workPackage: WorkPackage): boolean {
  const issuedAt = snapshotIssuedAt(workPackage, wire);
  return Date.parse(serverResult?.appliedAt ?? '') > Date.parse(issuedAt ?? '');
}
