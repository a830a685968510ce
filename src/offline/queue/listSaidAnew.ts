import type { QueuedOperation } from '../offlineTypes.ts';
import { statedValues } from '../packages/findStoredValues.ts';
import { isArchivedCancelled } from './classifyOperation.ts';
import { isRefused } from './findRefusedChains.ts';
import { type Entered, listChanged } from './listChanged.ts';
import { listGoingAlong } from './listGoingAlong.ts';
import { operationResourceKey } from './operationResourceKey.ts';

/**
 * The refused operations about which their user has decided by a new one, with what waits for them: all that they changed it
 * changes, too, or says the same.
 */
export function listSaidAnew(
  operations: readonly QueuedOperation[],
  entered: Entered,
): readonly QueuedOperation[] {
  const [stated, changed] = [statedValues(entered.wire), new Map(listChanged(entered))];
  const isSaidAnew = (earlier: QueuedOperation) =>
    operationResourceKey(earlier.wire) === operationResourceKey(entered.wire) &&
    listChanged(earlier).every(([name, value]) => changed.has(name) || stated[name] === value);
  const decided = operations
    .filter((operation) => isRefused(operation) && !isArchivedCancelled(operation) && isSaidAnew(operation))
    .map((refused) => [refused, ...listGoingAlong(operations, refused)])
    .filter((chain) => chain.every(isSaidAnew));
  return [...new Set(decided.flat())];
}
