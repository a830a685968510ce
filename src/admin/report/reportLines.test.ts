/*
 * Pins down the German lines that describe finished and remaining work, including their order.
 * Each case changes a few fields of an idle object, describes it and compares the lines as plain
 * strings. The sample cables and the missing lengths are shared, so the three kinds of object are
 * held to the same wording.
 */
import { describe, expect, it } from 'vitest';
import type { ReportedKvz, ReportedMuffe, ReportedPop } from '../../core/contracts/periodReport.ts';
import { translateFirst } from '../../translations/translate.ts';
import { idleKvz, idleMuffe, idlePop } from './reportFixtures.ts';
import { describeKvz, describeMuffe, describePop, writeLine } from './reportLines.ts';

/**
 * Has no `cables`, so the descriptions have to work without the list of known cables.
 */
const german = { tFirst: translateFirst, locale: 'de-DE' };
const cableId = '3f1c9a52-0000-4000-8000-1234567890ab';
/**
 * One cable per form of name and length: an id after the name is cut off, and a name that is just
 * the id becomes "Kabel" with the id's first four characters. A null length means that only
 * markings were updated, while 0 is a real length and is printed.
 */
const cables = [
  { cableId, cableName: `VK 1 · ${cableId}`, lengthMeters: 120.5 },
  { cableId, cableName: 'VK 2', lengthMeters: null },
  { cableId, cableName: cableId, lengthMeters: 0 },
];
/**
 * The number and its unit are joined by a no-break space, which looks like a normal one in a
 * failing comparison.
 */
const cableLines = ['VK 1: 120,5\u00a0m', 'VK 2: Markierungen aktualisiert', 'Kabel 3f1c: 0\u00a0m'];
/**
 * Contains both the cables without a length and the code for a missing label. The expected lines
 * name the cables and leave out the code's own text, so the same problem isn't listed twice.
 */
const missing = {
  isFullyCompleted: false,
  cablesMissingLengthCount: 2,
  cablesMissingLength: [{ cableName: 'VK 3' }, { cableName: 'VK 4' }],
  issueCodes: ['CABLE_LABEL_MISSING'],
};

describe('the lines about a cabinet', () => {
  // A cabinet without details still gets a general line about activity, which disappears as soon
  // as there is something specific, such as one comment. Codes without a translation are printed
  // as they are.
  it.each<[string, Partial<ReportedKvz['doneInPeriod']>, string[]]>([
    ['work without details', {}, ['Arbeitsaktivität erfasst']],
    ['only a comment', { commentsAdded: 1 }, ['Kommentare: 1']],
    [
      'everything, in order',
      {
        checklistCompletedCodes: ['PIPES', 'NEW_CODE'],
        cassettesUpdated: true,
        cablesMeasured: cables,
        photosAdded: 3,
        commentsAdded: 2,
      },
      [
        'Checkliste erledigt: Rohrmontage, NEW_CODE',
        'Kassetten: 2 / 6',
        ...cableLines,
        'Hochgeladene Fotos: 3',
        'Kommentare: 2',
      ],
    ],
  ])('describe what was done: %s', (_, doneInPeriod, expected) => {
    // Merges on the inner level too; otherwise the case would replace all of `doneInPeriod` and
    // lose the idle values.
    const kvz = { ...idleKvz, doneInPeriod: { ...idleKvz.doneInPeriod, ...doneInPeriod } };
    // A line is an array of a text and its items, which writeLine turns into one string.
    expect(describeKvz(kvz, german).done.map(writeLine)).toEqual(expected);
  });

  // The first case is empty because the idle cabinet is marked as fully completed. With the flag
  // off, the checklist and cassette counts appear even if no open items are named. A label code
  // gets its own line here when no cables without length are listed.
  it.each<[string, Partial<ReportedKvz['remainingWork']>, string[]]>([
    ['nothing', {}, []],
    [
      'only cassettes',
      { isFullyCompleted: false },
      ['Checkliste: 5 / 6', 'Offene Kassetten: 4 (montiert 2 / 6)'],
    ],
    [
      'only a missing label',
      { isFullyCompleted: false, issueCodes: ['CABLE_LABEL_MISSING', 'NEW_CODE'] },
      [
        'Checkliste: 5 / 6',
        'Offene Kassetten: 4 (montiert 2 / 6)',
        'Kabellängenmarkierung fehlt',
        'NEW_CODE',
      ],
    ],
    [
      'everything',
      { ...missing, remainingChecklistItems: ['CABLE', 'END_CAPS'] },
      [
        'Checkliste: 5 / 6 (Kabelmontage, Endkappenmontage)',
        'Offene Kassetten: 4 (montiert 2 / 6)',
        'Kabel ohne Länge (2): VK 3, VK 4',
      ],
    ],
  ])('describe the remaining work: %s', (_, remainingWork, expected) => {
    const kvz = { ...idleKvz, remainingWork: { ...idleKvz.remainingWork, ...remainingWork } };
    expect(describeKvz(kvz, german).remaining.map(writeLine)).toEqual(expected);
  });
});

describe('the lines about a closure', () => {
  // Closures have no general line for activity, so nothing done gives an empty list. Six installed
  // cassettes count as work only if they were updated in the period. A tube may be a number or a
  // string, and both are written alike.
  it.each<[string, Partial<ReportedMuffe['doneInPeriod']>, string[]]>([
    ['nothing', {}, []],
    ['splices without details', { splicesCompletedInPeriod: 4 }, ['Erledigte Spleißungen: 4']],
    ['cassettes that were installed earlier', { installedCassettes: 6 }, []],
    [
      'everything, in order',
      {
        splicesCompletedInPeriod: 2,
        spliceDetailsInPeriod: [
          { sourceCable: 'VK 1', sourceTube: 3, targetLabel: 'KVz 7' },
          { sourceCable: 'VK 1', sourceTube: '4', targetLabel: 'KVz 8' },
        ],
        checklistCompletedInPeriod: ['ENCLOSURE', 'CASSETTES_CHOICE'],
        installedCassettes: 6,
        cassettesUpdatedInPeriod: true,
        cablesMeasuredInPeriod: cables,
        photosAdded: 1,
        commentsAdded: 1,
      },
      [
        'Erledigte Spleißungen: 2: VK 1 HK-Bd 3 → KVz 7; VK 1 HK-Bd 4 → KVz 8',
        'Checkliste erledigt: Muffenmontage, Kassettenmontage nicht gewählt (6 oder 12)',
        'Muffen-Kassetten montiert: 6 Stk.',
        ...cableLines,
        'Hochgeladene Fotos: 1',
        'Kommentare: 1',
      ],
    ],
  ])('describe what was done: %s', (_, doneInPeriod, expected) => {
    const muffe = { ...idleMuffe, doneInPeriod: { ...idleMuffe.doneInPeriod, ...doneInPeriod } };
    expect(describeMuffe(muffe, german).done.map(writeLine)).toEqual(expected);
  });

  it('describe the remaining work, if there is any', () => {
    // `missing` has to follow the idle values, since it switches `isFullyCompleted` to false. The
    // directions add up to the open splices: 2 + 1 = 3.
    const remainingWork = {
      ...idleMuffe.remainingWork,
      ...missing,
      remainingDirections: [
        { directionLabel: 'KVz 7', remainingSplices: 2 },
        { directionLabel: 'KVz 8', remainingSplices: 1 },
      ],
      remainingChecklistItems: ['CABLE', 'CASSETTES_CHOICE'],
    };
    expect(describeMuffe({ ...idleMuffe, remainingWork }, german).remaining.map(writeLine)).toEqual([
      'Offene Spleißungen: 3 (erledigt 9 / 12) (KVz 7: 2, KVz 8: 1)',
      'Checkliste offen: Kabelmontage, Kassettenmontage nicht gewählt (6 oder 12)',
      'Kabel ohne Länge (2): VK 3, VK 4',
    ]);
    // The idle closure still has 3 open splices, but the completed flag takes precedence.
    expect(describeMuffe(idleMuffe, german).remaining).toEqual([]);
  });
});

// A completed installation is listed even if it wasn't completed in the period, unlike the
// cassettes of a closure. Numbers that are null or absent become question marks, so the second
// splice reads "EVS ? ?/?" and keeps its cable and tube.
it.each<[string, Partial<ReportedPop['completedWorkOnly']>, string[]]>([
  ['nothing', {}, []],
  [
    'an installation that was completed earlier',
    { installationCompleted: true },
    ['PoP-Kabelmontage abgeschlossen'],
  ],
  [
    'splices, with and without numbers',
    {
      splicesCompletedInPeriod: 2,
      evsSpliceDetailsInPeriod: [
        { evsNumber: 1, cassetteNumber: 12, positionCode: 'A', sourceCable: 'HK 1', sourceTube: 5 },
        { evsNumber: null, sourceCable: 'HK 1', sourceTube: 6 },
      ],
      cablesMeasuredInPeriod: cables,
    },
    ['Erledigte Spleißungen: 2: EVS 1 12/A (HK 1 HK-Bd 5); EVS ? ?/? (HK 1 HK-Bd 6)', ...cableLines],
  ],
])('describes what was done at a POP: %s', (_, completedWorkOnly, expected) => {
  const pop = { ...idlePop, completedWorkOnly: { ...idlePop.completedWorkOnly, ...completedWorkOnly } };
  expect(describePop(pop, german).map(writeLine)).toEqual(expected);
});
