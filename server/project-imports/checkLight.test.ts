/*
 * Tests which cabinets and houses are reported as dark when tubes are only kept in reserve on
 * their way. Each case alters a sample concept, builds its model as an import and compares the
 * KEPT_FROM_LIGHT findings with the expected rows and texts. An empty list of warnings demands
 * that nothing is reported.
 */
import { expect, test } from 'vitest';
import { modelOf } from './modelOf.ts';
import { type Concept, changeCell } from './samples/Concept.ts';
import { faultyConcept } from './samples/faultyConcept.ts';
import { soundConcept } from './samples/soundConcept.ts';
import { toImport } from './samples/toImport.ts';
import { twoPopsConcept } from './samples/twoPopsConcept.ts';

/** The sound concept with tubes that the POP only keeps in reserve, by their rows. */
function keptAtPop(...rows: readonly number[]): Concept {
  // The first line of the sample stands in row 2, hence the offset: keptAtPop(3) replaces the line
  // with index 1. The new line keeps only the cells 5 and 6 of the old one and loses what the tube
  // was spliced to.
  const EVSSpliceMap = soundConcept.EVSSpliceMap.map((line, index) =>
    rows.includes(index + 2)
      ? ['', '', '', '', '', line[5] ?? '', line[6] ?? '', 'RESERVE', '', 'CONFIRMED']
      : line,
  );
  return { ...soundConcept, EVSSpliceMap };
}

/** The first closure keeps two tubes of the cable that leaves it, while the second goes on splicing them. */
const keptAtMuffe: Concept = {
  ...soundConcept,
  SpliceMap: [
    ...soundConcept.SpliceMap.map((line) =>
      line[0] === 'M-1' && line[3] === 'K-2' && Number(line[4]) < 3
        ? ['M-1', '', '', 'K-2', line[4] ?? '', 'RESERVE', '', '', '', 'CONFIRMED']
        : line,
    ),
    ['M-1', '', '', 'K-1', 3, 'RESERVE', '', '', '', 'CONFIRMED'],
    ['M-1', '', '', 'K-1', 4, 'RESERVE', '', '', '', 'CONFIRMED'],
  ],
};

/** Nobody uses the cabinet yet, nor the one behind it: its tubes end in reserve on both sides. */
const forLater: Concept = {
  ...keptAtPop(2, 3),
  SpliceMap: [
    ...soundConcept.SpliceMap.slice(2),
    ...['K-1', 'K-4'].flatMap((cable) =>
      [1, 2].map((tube) => ['M-1', '', '', cable, tube, 'RESERVE', '', '', '', 'CONFIRMED']),
    ),
  ],
};

// The cases also fix how far the dark reaches. With row 3 alone, only tube 2 of KVz 201 is told;
// with rows 2 and 3, KVz 203 behind it goes dark too. The same row 3 is expected to stay silent
// while it is marked REVIEW_REQUIRED.
test.each<[what: string, concept: Concept, warnings: readonly string[]]>([
  [
    'one of two tubes',
    keptAtPop(3),
    ['EVSSpliceMap 3: Ohne Licht bleibt KVz 201 (VK 201 Bd 2): HK 1 HK-Bd 2 ist bei PoP-01 nur Reserve'],
  ],
  [
    'a cabinet and the one behind it',
    keptAtPop(2, 3),
    [
      'EVSSpliceMap 2,3: Ohne Licht bleibt KVz 201 (VK 201 Bd 1–2): HK 1 HK-Bd 1–2 ist bei PoP-01 nur Reserve',
      'EVSSpliceMap 2,3: Ohne Licht bleibt KVz 203 (VK 203 Bd 1): HK 1 HK-Bd 1–2 ist bei PoP-01 nur Reserve',
    ],
  ],
  [
    'houses two closures away',
    keptAtMuffe,
    [
      'SpliceMap 4,5: Ohne Licht bleibt Ahornweg 3, Ahornweg 5 (HK 3 HK-Bd 1–2): HK 2 HK-Bd 1–2 ist bei S-101 · M1 nur Reserve',
    ],
  ],
  ['nobody: the cabinet is for later', forLater, []],
  ['nobody: the cabinet has its own cable', keptAtPop(10, 11), []],
  [
    'nobody yet: its row waits for a check',
    changeCell(keptAtPop(3), 'EVSSpliceMap', 3, 'ReviewStatus', 'REVIEW_REQUIRED'),
    [],
  ],
  ['nobody: all is spliced', soundConcept, []],
  ['nobody, whatever else is wrong', faultyConcept, []],
  ['nobody of two POPs', twoPopsConcept, []],
])('reserves keep the light from %s', (_, concept, warnings) => {
  // The language is fixed, since the pattern below relies on the German beginning of the message.
  const { issues } = modelOf(toImport(concept), 'de');
  const found = issues.filter(({ code }) => code === 'KEPT_FROM_LIGHT');
  expect(
    found.map(({ message, details = {} }) => {
      // Takes the first sentence after the place: "Blatt X, Zeile 3: Ohne Licht bleibt Y. Z" gives
      // "Ohne Licht bleibt Y". A message of another form gives an empty text, which makes the
      // comparison fail.
      const [, text = ''] = /^Blatt .+?: (.+?)\. /.exec(message) ?? [];
      // Findings for several rows have a list, which the template writes as "2,3"; the others have
      // a single row.
      return `${details.sheet} ${details.rows ?? details.row}: ${text}`;
    }),
  ).toEqual(warnings);
  // The severity isn't part of the compared texts, so it is checked separately.
  expect(found.filter(({ severity }) => severity !== 'WARNING')).toEqual([]);
});
