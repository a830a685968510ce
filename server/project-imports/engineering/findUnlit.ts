import type { ImportModel } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { needsConfirmation, placesOf } from '../findings.ts';
import { listNumbers } from '../listNumbers.ts';
import { keyOfTube, nameTubesOf, type Tube } from '../Tube.ts';
import { idOfRow } from '../workbook/recordIds.ts';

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
  const known = new Set(old.darkHouses);
  return [...cabinets, ...own.darkHouses.filter((house) => !known.has(house))];
}

/** Which tubes bring light, as far as somebody has decided about them. */
function followLight({ cables, muffePlans, popPlans, issues }: ImportModel) {
  const cablesByKey = new Map(cables.map((cable) => [cable.key, cable]));
  const cablesByEnd = groupBy(cables, ({ endB }) => endB.key);
  const openRows = new Set(issues.filter(needsConfirmation).flatMap(placesOf).map(idOfRow));
  const kept = new Set(
    [
      ...muffePlans.map(({ muffeKey: place, reserves }) => ({ place, reserves })),
      ...popPlans.map(({ popKey: place, reserves }) => ({ place, reserves })),
    ].flatMap(({ place, reserves }) =>
      reserves
        .filter(({ lineage }) => !openRows.has(`${lineage.sheet}-${lineage.rowNumber}`))
        .map(({ cableKey, tube }) => `${place} ${cableKey}#${tube}`),
    ),
  );
  const splices = muffePlans.flatMap(({ assignments }) => assignments);
  const sources = new Map<string, Tube>(
    splices.flatMap(({ sourceCableKey, sourceTube, targetCableKey, targetTube }) => {
      const cable = cablesByKey.get(sourceCableKey);
      return cable ? [[`${targetCableKey}#${targetTube}`, { cable, number: sourceTube }] as const] : [];
    }),
  );
  const atPop = popPlans.flatMap((plan) => [...plan.assignments, ...plan.unresolvedAssignments]);
  const spliced = new Set<string>([
    ...sources.keys(),
    ...atPop.map(({ sourceCableKey, sourceTube }) => `${sourceCableKey}#${sourceTube}`),
  ]);

  const cablesTo = (key: string) => cablesByEnd.get(key) ?? [];
  const known = new Map<string, boolean>();
  /** Told once for each; on a ring nothing is dark by itself. */
  const decideOnce = (key: string, decide: () => boolean): boolean => {
    const told = known.get(key);
    if (told !== undefined) return told;
    known.set(key, false);
    const isDark = decide();
    known.set(key, isDark);
    return isDark;
  };
  const isDark = (tube: Tube): boolean =>
    decideOnce(keyOfTube(tube), () => {
      const { key, kind } = tube.cable.endA;
      const source = sources.get(keyOfTube(tube));
      if (source) return isDark(source);
      return kept.has(`${key} ${keyOfTube(tube)}`) || (kind === 'KVZ' && isKvzDark(key));
    });
  const isKvzDark = (kvzKey: string): boolean =>
    decideOnce(kvzKey, () => {
      const tubes = cablesTo(kvzKey).flatMap((cable) => cable.tubes.map(({ number }) => ({ cable, number })));
      return tubes.length > 0 && tubes.every(isDark);
    });

  const darkHouses = splices.flatMap(({ targetKind, sourceCableKey, sourceTube, houseDropDescription }) => {
    const cable = cablesByKey.get(sourceCableKey);
    const isHouse = targetKind === 'HOUSE_DROP' && cable !== undefined;
    return isHouse && isDark({ cable, number: sourceTube }) ? (houseDropDescription ?? []) : [];
  });
  return {
    cablesTo,
    isDark,
    isKvzDark,
    isSpliced: (tube: Tube) => spliced.has(keyOfTube(tube)),
    darkHouses,
  };
}
