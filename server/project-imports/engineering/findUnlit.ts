import type { ImportModel } from '../../../src/core/contracts/importModel.ts';
import { followLight } from '../followLight.ts';
import { listNumbers } from '../listNumbers.ts';
import { nameTubesOf } from '../Tube.ts';

/**
 * The cabinets and houses that a change leaves without light, since a tube on the way to them is kept in reserve, however
 * far away. "KVz 201" has none left; "KVz 202 (Bd 2)" lacks only that.
 */
export function findUnlit(before: ImportModel, after: ImportModel): string[] {
  const [old, own] = [followLight(before), followLight(after)];
  const cabinets = after.kvzs.flatMap(({ key, number }) => {
    if (old.isKvzDark(key)) return [];
    if (own.isKvzDark(key)) return number;
    const lost = own.cablesTo(key).flatMap((cable) => {
      const tubes = cable.tubes.filter((tube) => {
        const there = { cable, number: tube.number };
        return own.isDark(there) && !old.isDark(there) && (old.isSpliced(there) || own.isSpliced(there));
      });
      return tubes.length > 0 ? nameTubesOf(cable, listNumbers(tubes.map((tube) => tube.number))) : [];
    });
    return lost.length > 0 ? `${number} (${lost.join(', ')})` : [];
  });
  const known = new Set(old.darkHouses.map(({ name }) => name));
  return [...cabinets, ...own.darkHouses.flatMap(({ name }) => (known.has(name) ? [] : (name ?? [])))];
}
