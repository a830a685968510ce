import type { QueuedOperation, StoredPackage } from '../../src/offline/offlineTypes.ts';
import { applyPendingOperations } from '../../src/offline/packages/applyPendingOperations.ts';
import { deepFreeze } from '../../src/offline/vault/deepFreeze.ts';
import type { Times } from './measures.ts';

/**
 * Measures how long it takes to apply the operations to a large package, compared with copying the package. Each
 * sample uses a new copy, so that nothing is memoized.
 */
export function compareOverlay(
  stored: StoredPackage,
  operations: readonly QueuedOperation[],
  packageBytes: number,
): Times {
  const times: Times = { layer: [], plain: [] };
  const large = enlarge(stored, packageBytes);
  for (let sample = 0; sample < 25; sample += 1) {
    const begin = performance.now();
    const copy = structuredClone(large);
    times.plain.push(performance.now() - begin);

    // Packages read from the vault are frozen, too.
    deepFreeze(copy);
    const queue = [...operations];
    const start = performance.now();
    const overlaid = applyPendingOperations(copy, queue);
    times.layer.push(performance.now() - start);
    if (overlaid === copy) throw new Error('Nothing has changed');
  }
  return times;
}

/** Adds copies of the objects under new ids until the package is large enough as JSON. */
function enlarge(stored: StoredPackage, bytes: number): StoredPackage {
  const text = JSON.stringify(stored);
  const large = structuredClone(stored);
  for (let copy = 1; copy * text.length < bytes; copy += 1) {
    const prefix = copy.toString(16).padStart(8, '0');
    const { objects, snapshots, cables }: StoredPackage = JSON.parse(
      text.replaceAll(/"[0-9a-f]{8}-/g, `"${prefix}-`),
    );
    large.objects.push(...objects);
    large.snapshots.push(...snapshots);
    large.cables.push(...cables);
  }
  return large;
}
