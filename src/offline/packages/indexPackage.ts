import type { WorkPackage } from '../../core/contracts/offlinePackage.ts';
import { memoizeByReference } from './memoizeByReference.ts';

type PositionsById = ReadonlyMap<string, readonly number[]>;

/** Maps the id of each record that operations can write to the positions of the entries that are or contain it. */
export const indexPackage = memoizeByReference(({ objects, snapshots, cables }: WorkPackage) => ({
  objects: indexHolders(objects, ({ assignments = [] }) => assignments),
  snapshots: indexHolders(snapshots, ({ data }) => data.works ?? []),
  cables: indexHolders(cables, ({ ends }) => ends),
}));

function indexHolders<Holder extends Identified>(
  holders: readonly Holder[],
  partsOf: (holder: Holder) => readonly Identified[],
): PositionsById {
  const positionsById = new Map<string, readonly number[]>();
  for (const [position, holder] of holders.entries()) {
    const here = [position];
    const note = ({ id }: Identified) => {
      const earlier = positionsById.get(id);
      positionsById.set(id, earlier ? [...earlier, position] : here);
    };
    note(holder);
    for (const part of partsOf(holder)) note(part);
  }
  return positionsById;
}

interface Identified {
  readonly id: string;
}
