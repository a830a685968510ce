import type { QueuedOperation, RecordValues } from '../offlineTypes.ts';
import type { OperationContent } from '../packages/findStoredValues.ts';
import { isArchivedCancelled } from './classifyOperation.ts';
import { isRefused } from './findRefusedChains.ts';
import { type Entered, listChanged } from './listChanged.ts';
import { listDiscardedWith } from './listDiscardedWith.ts';
import { operationResourceKey } from './operationResourceKey.ts';

/** Returns what the screens show for each value that an operation sets; undefined if the device doesn't know. */
export type ReadShown = (wire: OperationContent) => RecordValues | undefined;

/**
 * The refused operations that a new entry makes obsolete, with those that depend on them: each of their changes is
 * either shown already or has been entered again.
 */
export function listSuperseded(
  operations: readonly QueuedOperation[],
  entered: Entered,
  readShown: ReadShown,
): readonly QueuedOperation[] {
  const changed = listChanged(entered).map(([name]) => name);
  const entries = [...operations, entered];
  const decided = operations
    .filter((operation) => isRefused(operation) && !isArchivedCancelled(operation))
    .map((refused) => [refused, ...listDiscardedWith(operations, refused)])
    .filter(
      (chain) =>
        chain.some(({ wire }) => changed.some((name) => isSameRecord(name, wire, entered.wire, readShown))) &&
        chain.every((earlier) => isSuperseded(earlier, entries, readShown)),
    );
  return [...new Set(decided.flat())];
}

/** Whether each value that the operation changed is shown already or has been entered again since. */
export function isSuperseded(
  operation: QueuedOperation,
  entries: readonly (QueuedOperation | Entered)[],
  readShown: ReadShown,
): boolean {
  const shown = readShown(operation.wire);
  const later = entries
    .slice(entries.indexOf(operation) + 1)
    .filter((entry) => !('syncStatus' in entry && isArchivedCancelled(entry)));
  return listChanged(operation).every(
    ([name, value]) =>
      (shown && (shown[name] ?? null) === (value ?? null)) ||
      later.some(
        (entry) =>
          isSameRecord(name, operation.wire, entry.wire, readShown) &&
          listChanged(entry).some(([changed]) => changed === name),
      ),
  );
}

/** Whether two operations write a value to the same record. A cable's drum can be set at either end. */
function isSameRecord(
  name: string,
  first: OperationContent,
  second: OperationContent,
  readShown: ReadShown,
): boolean {
  if (operationResourceKey(first) === operationResourceKey(second)) return true;
  const cableId = name === 'cableDrumId' ? readShown(first)?.cableId : undefined;
  return cableId !== undefined && readShown(second)?.cableId === cableId;
}
