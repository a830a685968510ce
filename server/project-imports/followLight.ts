/*
 * Traces tubes back towards their origin to find those that stay dark because a reserve keeps
 * their light. The first half indexes reserves by place and splices by target tube; the closures
 * below then climb from a tube through its splices to the start of its cable, and through a
 * cabinet to the tubes that feed it. `isDark` and `isKvzDark` decide and remember, `findKeepers`
 * names the reserves responsible, and the returned functions share these caches, so the result
 * holds for the model as it was passed in.
 */
import type { ImportModel, Lineage } from '../../src/core/contracts/importModel.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { needsConfirmation, placesOf } from './findings.ts';
import { keyOfTube, type Tube } from './Tube.ts';
import { idOfRow } from './workbook/recordIds.ts';

/** A tube of a closure or POP that is kept in reserve there. */
interface KeptTube extends Tube {
  readonly placeKey: string;
  /** Of the row that says so. */
  readonly lineage: Lineage;
}

/** A tube that is used, and what keeps its light on the way. */
interface DarkUse {
  readonly tube: Tube;
  readonly keepers: readonly KeptTube[];
}

/** Which tubes bring light, as far as somebody has decided about them. */
export function followLight({
  cables,
  muffePlans,
  popPlans,
  issues,
}: Pick<ImportModel, 'cables' | 'muffePlans' | 'popPlans' | 'issues'>) {
  const cablesByKey = new Map(cables.map((cable) => [cable.key, cable]));
  const cablesByEnd = groupBy(cables, ({ endB }) => endB.key);
  // A reserve whose row still has an issue to confirm isn't decided, so it keeps no light yet.
  const openRows = new Set(issues.filter(needsConfirmation).flatMap(placesOf).map(idOfRow));
  const kept = new Map(
    [
      ...muffePlans.map(({ muffeKey: placeKey, reserves }) => ({ placeKey, reserves })),
      ...popPlans.map(({ popKey: placeKey, reserves }) => ({ placeKey, reserves })),
    ].flatMap(({ placeKey, reserves }) =>
      reserves.flatMap(({ cableKey, tube: number, lineage }): [string, KeptTube][] => {
        const cable = cablesByKey.get(cableKey);
        if (cable === undefined || openRows.has(`${lineage.sheet}-${lineage.rowNumber}`)) return [];
        // The place is part of the key because a reserve only counts where the tube's cable
        // begins, which is how `keeperOf` looks it up.
        return [[`${placeKey} ${keyOfTube({ cable, number })}`, { cable, number, placeKey, lineage }]];
      }),
    ),
  );
  const splices = muffePlans.flatMap(({ muffeKey, assignments }) =>
    assignments.map((splice) => ({ ...splice, muffeKey })),
  );
  // Leads from a target tube one step back to its source. These keys are put together by hand and
  // must match `keyOfTube`, or the lookups below find nothing.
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
  const tubesTo = (key: string): Tube[] =>
    cablesTo(key).flatMap((cable) => cable.tubes.map(({ number }) => ({ cable, number })));
  const keeperOf = (tube: Tube) => kept.get(`${tube.cable.endA.key} ${keyOfTube(tube)}`);
  const known = new Map<string, boolean>();
  /** Told once for each; on a ring nothing is dark by itself. */
  const decideOnce = (key: string, decide: () => boolean): boolean => {
    const told = known.get(key);
    if (told !== undefined) return told;
    // The provisional answer ends the recursion: a tube or cabinet that is reached again while it
    // is being decided counts as lit.
    known.set(key, false);
    const isDark = decide();
    known.set(key, isDark);
    return isDark;
  };
  const isDark = (tube: Tube): boolean =>
    decideOnce(keyOfTube(tube), () => {
      const source = sources.get(keyOfTube(tube));
      // For a spliced tube the source alone decides. If tube 3 is a reserve at the POP and a
      // closure splices it to tube 1 of the next cable, tube 1 is dark too.
      if (source) return isDark(source);
      const { key, kind } = tube.cable.endA;
      return keeperOf(tube) !== undefined || (kind === 'KVZ' && isKvzDark(key));
    });
  const isKvzDark = (kvzKey: string): boolean =>
    decideOnce(kvzKey, () => {
      const tubes = tubesTo(kvzKey);
      // One lit tube is enough to light the cabinet. The length check is needed since `every` is
      // true for an empty list, which would make a cabinet without incoming tubes dark.
      return tubes.length > 0 && tubes.every(isDark);
    });

  // Takes the same path as `isDark` and is only called for dark tubes.
  const findKeepers = (tube: Tube): readonly KeptTube[] => {
    const source = sources.get(keyOfTube(tube));
    if (source) return findKeepers(source);
    const keeper = keeperOf(tube);
    if (keeper) return [keeper];
    // Several tubes can depend on the same reserve. The set removes repeats by identity, which
    // works because the objects all come from `kept`.
    return [...new Set(darkUsesOf(tube.cable.endA.key).flatMap(({ keepers }) => keepers))];
  };
  const darkUses = new Map<string, readonly DarkUse[]>();
  /**
   * What a cabinet uses without getting light. Its tubes that are kept in reserve where they begin are used by nobody, nor
   * is what follows a cabinet that uses none.
   */
  const darkUsesOf = (kvzKey: string): readonly DarkUse[] => {
    const told = darkUses.get(kvzKey);
    if (told) return told;
    const uses = tubesTo(kvzKey)
      .filter((tube) => isDark(tube) && (sources.has(keyOfTube(tube)) || tube.cable.endA.kind === 'KVZ'))
      .map((tube) => ({ tube, keepers: findKeepers(tube) }))
      .filter(({ keepers }) => keepers.length > 0);
    darkUses.set(kvzKey, uses);
    return uses;
  };

  const darkHouses = splices.flatMap((splice) => {
    const cable = cablesByKey.get(splice.sourceCableKey);
    const tube = cable && { cable, number: splice.sourceTube };
    if (splice.targetKind !== 'HOUSE_DROP' || !tube || !isDark(tube)) return [];
    return { name: splice.houseDropDescription, muffeKey: splice.muffeKey, tube, keepers: findKeepers(tube) };
  });
  return {
    cablesTo,
    isDark,
    isKvzDark,
    isSpliced: (tube: Tube) => spliced.has(keyOfTube(tube)),
    darkUsesOf,
    darkHouses,
  };
}
