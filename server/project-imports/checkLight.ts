/*
 * Reports where light gets stuck in reserve before it reaches cabinets or houses that have spliced
 * tubes. followLight supplies the dark uses, each with the tubes that keep its light. These are
 * regrouped by target and by the place of the keepers, and each group is reported at the rows of
 * its kept tubes.
 */
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { joinKind } from '../../src/core/display/joinKind.ts';
import { followLight } from './followLight.ts';
import { labelRecords } from './labelPlaces.ts';
import { listNumbers } from './listNumbers.ts';
import type { Reading } from './Reading.ts';
import { nameTubesOf, type Tube } from './Tube.ts';

type Network = Omit<ImportModel, 'schemaVersion' | 'sourceMeta' | 'project' | 'issues' | 'sourceLineage'>;

/**
 * Warns of cabinets and houses that tubes are spliced for, while the light of these is kept in reserve on the way. It is
 * told where it is kept: once for each target and place.
 */
export function checkLight(reading: Reading, network: Network): void {
  // Gets the issues as they stand at this moment, so checks whose findings should count have to
  // run earlier.
  const { darkUsesOf, darkHouses } = followLight({ ...network, issues: reading.issues });
  const labels = labelRecords(network);
  const evsRows = new Map(reading.rows('EVSSpliceMap').map((row) => [row.number, row]));
  const spliceRows = new Map(reading.rows('SpliceMap').map((row) => [row.number, row]));
  // Houses are grouped by their closure, so those at one closure share a finding, as "Ahornweg 3,
  // Ahornweg 5". Cabinets are targets of their own.
  const targets = [
    ...network.kvzs.map(({ key, number }) => ({ key, name: joinKind('KVz', number), uses: darkUsesOf(key) })),
    ...[...groupBy(darkHouses, ({ muffeKey }) => muffeKey)].map(([key, uses]) => {
      // A house with several dark tubes is named once. If no use has a name, the label of the
      // closure stands in.
      const houses = new Set(uses.flatMap((use) => use.name ?? []));
      return { key, name: [...houses].join(', ') || labels.get(key), uses };
    }),
  ];
  for (const { key, name = '—', uses } of targets) {
    // Several uses may wait for the same keeper, which should be reported only once. A target
    // without dark uses has no keepers and yields nothing.
    const keepers = new Set(uses.flatMap((use) => use.keepers));
    for (const [placeKey, kept] of groupBy([...keepers], (keeper) => keeper.placeKey)) {
      // Names only the tubes that this place keeps dark. If tube 1 is kept at the POP and tube 2
      // at a closure, each finding mentions its own tube.
      const dark = uses.filter((use) => use.keepers.some((keeper) => kept.includes(keeper)));
      const place = labels.get(placeKey) ?? '—';
      const values = {
        target: name,
        tubes: nameTubes(dark.map(({ tube }) => tube)),
        kept: nameTubes(kept),
        place,
      };
      // Cause and values are the same for all rows of one target and place. The tests expect such
      // rows as a single warning, so nothing specific to a row belongs in here.
      const finding = {
        severity: 'WARNING',
        code: 'KEPT_FROM_LIGHT',
        cause: `${key} ${placeKey}`,
        values,
      } as const;
      for (const { cable, lineage } of kept) {
        const number = lineage.rowNumber ?? 0;
        // The sheet of the kept tube decides which row map and column apply, as the row numbers of
        // both sheets overlap.
        if (lineage.sheet === 'EVSSpliceMap') {
          const row = evsRows.get(number);
          reading.report({ ...finding, row, column: 'ReserveStatus', objectKey: cable.key });
        } else {
          reading.report({
            ...finding,
            row: spliceRows.get(number),
            column: 'SpliceType',
            objectKey: placeKey,
          });
        }
      }
    }
  }
}

/** "HK 1 HK-Bd 3–4, HK 2 HK-Bd 1" */
function nameTubes(tubes: readonly Tube[]): string {
  return [...groupBy(tubes, ({ cable }) => cable)]
    .map(([cable, own]) => {
      const numbers = listNumbers(own.map(({ number }) => number));
      return `${cable.cableDesignation} ${nameTubesOf(cable, numbers)}`;
    })
    .join(', ');
}
