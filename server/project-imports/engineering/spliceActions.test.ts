/*
 * Checks that each action on splices, tubes and EVS resolves the intended findings and changes
 * nothing else. For each case, the action is planned on a workbench and its edits are applied to a
 * copy of the draft. Findings and cells of both are then written as lines of text and compared, so
 * side effects show up as extra lines. A separate test at the end covers the suggested EVS
 * positions, which don't go through planAction.
 */
import { describe, expect, it } from 'vitest';
import { found } from '../../Refusal.ts';
import { sheetColumns, sheetNames } from '../../records/sheets.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import { surveyOf } from '../Survey.ts';
import { type Concept, changeCell } from '../samples/Concept.ts';
import { faultyConcept } from '../samples/faultyConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { copyWith } from '../workbook/correctImport.ts';
import { correctSheets } from '../workbook/correctSheets.ts';
import { Workbench } from '../workbook/Workbench.ts';
import { planAction } from './planAction.ts';
import { suggestEvs } from './suggestEvs.ts';

/**
 * Derived from planAction, so a case can't use the two group actions that it doesn't accept.
 */
type Planned = Parameters<typeof planAction>[1];

/** Lists all findings with their rows: "TUBE_USED_TWICE SpliceMap 3, 4". */
function findingsOf(draft: FullImport): string[] {
  return modelOf(draft, 'de').issues.map(({ code, details }) => {
    // A finding has either a list of rows or a single one. If it has neither, joining undefined
    // gives an empty text, which is why the expected "UNALLOCATED_TUBE SpliceMap " ends with a
    // space.
    const rows = Array.isArray(details?.rows) ? details.rows : [details?.row];
    return `${code} ${details?.sheet} ${rows.join(', ')}`;
  });
}

/** Lists all cells: "SpliceMap 3 OutgoingBd: 2". */
function cellsOf({ source, changes }: FullImport): string[] {
  // Applies the recorded changes to the source sheets first. Without this step, a copy with edits
  // would look the same as its draft.
  const sheets = correctSheets(source.sheets, changes);
  return sheetNames.flatMap((sheet) =>
    sheets[sheet].flatMap(({ row, cells }) =>
      sheetColumns[sheet].flatMap((column, index) => {
        // Turns the index of a column into its letter: 0 gives A and 3 gives D. This holds for up
        // to 26 columns; after Z come characters that aren't letters.
        const value = cells[String.fromCharCode(65 + index)];
        // Empty cells that are undefined produce no line, so clearing a cell appears as a "−" line
        // without a "+" line.
        return value === undefined ? [] : `${sheet} ${row} ${column}: ${value}`;
      }),
    ),
  );
}

/**
 * Lines found on both sides cancel out, wherever they stand. A changed cell gives two lines, the
 * old value with "−" and the new one with "+". Repeated lines aren't counted: a line that occurs
 * twice before and once after shows no difference.
 */
function compare(before: readonly string[], after: readonly string[]) {
  return [
    ...before.filter((line) => !after.includes(line)).map((line) => `− ${line}`),
    ...after.filter((line) => !before.includes(line)).map((line) => `+ ${line}`),
  ];
}

/**
 * Stays false even where a case changes confirmed rows. The refusal for missing confirmation is in
 * runAction, and these tests call planAction directly.
 */
const confirmOverwrite = false;
/**
 * Gives the two lines for each row whose review is completed: "SpliceMap 15" loses REVIEW_REQUIRED
 * and gains CONFIRMED.
 */
const confirmed = (...rows: readonly string[]) =>
  rows.flatMap((row) => [`− ${row} ReviewStatus: REVIEW_REQUIRED`, `+ ${row} ReviewStatus: CONFIRMED`]);

/** The faulty concept with two more tubes in the cable to the first cabinet. The closure keeps them in reserve. */
const withRoom: Concept = {
  ...changeCell(faultyConcept, 'Cables', 5, 'RezizCount', 48),
  KVz: faultyConcept.KVz.map((line) => line.slice(0, 6)),
  SpliceMap: [
    ...faultyConcept.SpliceMap,
    ['M-1', '', '', 'K-4', 3, 'RESERVE', '', '', '', 'CONFIRMED'],
    ['M-1', '', '', 'K-4', 4, 'RESERVE', '', '', '', 'CONFIRMED'],
  ],
};

/**
 * An action together with everything it may change. A finding or cell that isn't listed here makes
 * the test fail.
 */
interface Case {
  /**
   * The faulty concept is used if this is left out. Only the cases that splice onto a free reserve
   * bring their own, with two extra tubes.
   */
  readonly concept?: Concept;
  readonly action: Planned;
  /**
   * Findings that have to disappear, written without the "−" that the test puts in front. Empty if
   * the action resolves none, as when an EVS is added.
   */
  readonly solved: readonly string[];
  /**
   * Lines as compare returns them, with their sign. Their order is free.
   */
  readonly cells: readonly string[];
}

/**
 * The fibre ranges follow from 12 fibres for each position and two positions in a cassette:
 * cassette 2 A starts at 25, and cassette 3 B at 2 × 24 + 12 + 1 = 61. When a tube is spliced onto
 * a reserve, the row of that reserve has to be emptied, or the tube would be listed twice. So
 * allocating tubes 11 and 12 clears rows 30 and 31 and adds 32 and 33. Converting row 11 reuses
 * that row and clears only row 30; it also swaps the ends given in the action, so that K-1 is
 * incoming.
 */
const cases: Readonly<Record<string, Case>> = {
  'two tubes on one position': {
    action: {
      ...{ kind: 'ASSIGN_EVS_BULK', confirmOverwrite, cableId: 'Cables-2' },
      assignments: [
        { hkBd: 5, evsNumber: 1, cassetteNumber: 3, positionCode: 'A', reserveStatus: 'ACTIVE' },
        { hkBd: 6, evsNumber: 1, cassetteNumber: 3, positionCode: 'B', reserveStatus: 'ACTIVE' },
      ],
    },
    solved: ['DUPLICATE_EVS_POSITION EVSSpliceMap 7'],
    cells: [
      '− EVSSpliceMap 7 PositionCode: A',
      '+ EVSSpliceMap 7 PositionCode: B',
      '+ EVSSpliceMap 7 FiberRange: 61–72',
    ],
  },
  'fibres counted from 1 again in the second cassette': {
    action: { kind: 'NORMALIZE_EVS_LOCAL_FIBERS', confirmOverwrite, cableId: 'Cables-2' },
    solved: ['EVS_LOCAL_CASSETTE_FIBERS EVSSpliceMap 4, 5'],
    cells: [
      '− EVSSpliceMap 4 FiberRange: 1–12',
      '− EVSSpliceMap 5 FiberRange: 13–24',
      '+ EVSSpliceMap 4 FiberRange: 25–36',
      '+ EVSSpliceMap 5 FiberRange: 37–48',
    ],
  },
  'splices without a review': {
    action: {
      ...{ kind: 'UPDATE_MUFFE_SPLICES', confirmOverwrite, muffeId: 'Muffe-3' },
      updates: [15, 16, 17].map((row) => ({
        ...{ operation: 'EDIT', spliceType: 'TRANSIT', row },
        ...{ incomingCableId: 'Cables-3', incomingHkBd: row - 11 },
        ...{ outgoingCableId: 'Cables-4', outgoingBd: row - 11 },
      })),
    },
    solved: [15, 16, 17].map((row) => `SOURCE_SPLICE_REVIEW_REQUIRED SpliceMap ${row}`),
    cells: confirmed('SpliceMap 15', 'SpliceMap 16', 'SpliceMap 17'),
  },
  'an unnecessary splice, by keeping its tube in reserve': {
    action: {
      ...{ kind: 'UPDATE_MUFFE_SPLICES', confirmOverwrite, muffeId: 'Muffe-3' },
      updates: [{ operation: 'SET_RESERVE', row: 17, outgoingCableId: 'Cables-4', outgoingBd: 6 }],
    },
    solved: ['SOURCE_SPLICE_REVIEW_REQUIRED SpliceMap 17'],
    cells: [
      ...confirmed('SpliceMap 17'),
      '− SpliceMap 17 SpliceType: TRANSIT',
      '+ SpliceMap 17 SpliceType: RESERVE',
    ],
  },
  'unmentioned tubes, by keeping them in reserve': {
    action: {
      ...{ kind: 'ALLOCATE_MUFFE_TUBES', confirmOverwrite, muffeId: 'Muffe-2', cableId: 'Cables-2' },
      ...{ mode: 'LOCAL_RESERVE_NO_EVS', tubes: [11, 12] },
    },
    solved: ['UNALLOCATED_TUBE SpliceMap '],
    cells: [11, 12].flatMap((tube) => [
      `+ SpliceMap ${tube + 19} MuffeId: M-1`,
      `+ SpliceMap ${tube + 19} OutgoingCableId: K-1`,
      `+ SpliceMap ${tube + 19} OutgoingBd: ${tube}`,
      `+ SpliceMap ${tube + 19} SpliceType: RESERVE`,
      `+ SpliceMap ${tube + 19} ReviewStatus: CONFIRMED`,
    ]),
  },
  'unmentioned tubes, by splicing them onto two reserves': {
    concept: withRoom,
    action: {
      ...{ kind: 'ALLOCATE_MUFFE_TUBES', confirmOverwrite, muffeId: 'Muffe-2', cableId: 'Cables-2' },
      ...{ mode: 'SPLICE', tubes: [11, 12] },
      splices: [11, 12].map((sourceTube) => ({
        ...{ sourceTube, targetCableId: 'Cables-5', targetTube: sourceTube - 8, spliceType: 'SPLICE' },
      })),
    },
    solved: ['UNALLOCATED_TUBE SpliceMap '],
    cells: [
      ...[30, 31].flatMap((row) => [
        `− SpliceMap ${row} MuffeId: M-1`,
        `− SpliceMap ${row} OutgoingCableId: K-4`,
        `− SpliceMap ${row} OutgoingBd: ${row - 27}`,
        `− SpliceMap ${row} SpliceType: RESERVE`,
        `− SpliceMap ${row} ReviewStatus: CONFIRMED`,
      ]),
      ...[32, 33].flatMap((row) => [
        `+ SpliceMap ${row} MuffeId: M-1`,
        `+ SpliceMap ${row} IncomingCableId: K-1`,
        `+ SpliceMap ${row} IncomingHkBd: ${row - 21}`,
        `+ SpliceMap ${row} OutgoingCableId: K-4`,
        `+ SpliceMap ${row} OutgoingBd: ${row - 29}`,
        `+ SpliceMap ${row} SpliceType: SPLICE`,
        `+ SpliceMap ${row} TargetKvzId: KVz-1`,
        `+ SpliceMap ${row} ReviewStatus: CONFIRMED`,
      ]),
    ],
  },
  'tubes that lead straight to houses': {
    action: { kind: 'EXCLUDE_HOUSE_DROPS', confirmOverwrite, muffeId: 'Muffe-4' },
    solved: ['HOUSE_DROP_NO_OUTGOING_CABLE SpliceMap 18, 19, 20, 21'],
    cells: [18, 19, 20, 21].flatMap((row) => [
      `− SpliceMap ${row} SpliceType: HOUSE_DROP`,
      `+ SpliceMap ${row} SpliceType: RESERVE`,
    ]),
  },
  'undecided reserves': {
    action: {
      ...{ kind: 'CONFIRM_RESERVES_BULK', confirmOverwrite },
      rows: [
        { sheet: 'SpliceMap', row: 10 },
        { sheet: 'EVSSpliceMap', row: 12 },
      ],
    },
    solved: ['SOURCE_SPLICE_REVIEW_REQUIRED SpliceMap 10', 'SOURCE_UNASSIGNED_TUBE EVSSpliceMap 12'],
    cells: [
      ...confirmed('SpliceMap 10'),
      '− EVSSpliceMap 12 ReserveStatus: UNASSIGNED',
      '+ EVSSpliceMap 12 ReserveStatus: RESERVE',
      '+ EVSSpliceMap 12 ReviewStatus: CONFIRMED',
    ],
  },
  'one reserve, by confirming it': {
    action: {
      ...{ kind: 'UPDATE_RESERVE_STATUS', confirmOverwrite, targetMode: 'CONFIRM_RESERVE' },
      ...{ sheet: 'SpliceMap', row: 11 },
    },
    solved: ['SOURCE_SPLICE_REVIEW_REQUIRED SpliceMap 11'],
    cells: confirmed('SpliceMap 11'),
  },
  'one reserve, by splicing it onto another at its closure': {
    concept: withRoom,
    action: {
      ...{ kind: 'UPDATE_RESERVE_STATUS', confirmOverwrite, targetMode: 'CONVERT_TO_ACTIVE' },
      ...{ sheet: 'SpliceMap', row: 11, incomingCableId: 'Cables-5', incomingHkBd: 3 },
      ...{ outgoingCableId: 'Cables-2', outgoingBd: 10 },
    },
    solved: ['SOURCE_SPLICE_REVIEW_REQUIRED SpliceMap 11'],
    cells: [
      '− SpliceMap 11 OutgoingCableId: K-1',
      '− SpliceMap 11 OutgoingBd: 10',
      '− SpliceMap 11 SpliceType: RESERVE',
      ...confirmed('SpliceMap 11'),
      '− SpliceMap 30 MuffeId: M-1',
      '− SpliceMap 30 OutgoingCableId: K-4',
      '− SpliceMap 30 OutgoingBd: 3',
      '− SpliceMap 30 SpliceType: RESERVE',
      '− SpliceMap 30 ReviewStatus: CONFIRMED',
      '+ SpliceMap 11 IncomingCableId: K-1',
      '+ SpliceMap 11 IncomingHkBd: 10',
      '+ SpliceMap 11 OutgoingCableId: K-4',
      '+ SpliceMap 11 OutgoingBd: 3',
      '+ SpliceMap 11 SpliceType: SPLICE',
      '+ SpliceMap 11 TargetKvzId: KVz-1',
    ],
  },
  'one reserve, by splicing it at the POP': {
    action: {
      ...{ kind: 'UPDATE_RESERVE_STATUS', confirmOverwrite, targetMode: 'CONVERT_TO_ACTIVE' },
      ...{ sheet: 'EVSSpliceMap', row: 12, evsNumber: 4, cassetteNumber: 1, positionCode: 'A' },
    },
    solved: ['SOURCE_UNASSIGNED_TUBE EVSSpliceMap 12'],
    cells: [
      '− EVSSpliceMap 12 ReserveStatus: UNASSIGNED',
      '+ EVSSpliceMap 12 EvsId: E-4',
      '+ EVSSpliceMap 12 EvsNumber: 4',
      '+ EVSSpliceMap 12 CassetteNumber: 1',
      '+ EVSSpliceMap 12 PositionCode: A',
      '+ EVSSpliceMap 12 FiberRange: 1–12',
      '+ EVSSpliceMap 12 ReserveStatus: ACTIVE',
      '+ EVSSpliceMap 12 ReviewStatus: CONFIRMED',
    ],
  },
  'a lack of EVS, by adding one': {
    action: { kind: 'ADD_EVS', evsNumber: 5, panelNumber: 2 },
    solved: [],
    cells: ['+ EVS 6 EvsId: E-5', '+ EVS 6 EvsNumber: 5', '+ EVS 6 PanelNumber: 2'],
  },
};

// The names of the cases complete this title, as in "resolves only undecided reserves".
describe('resolves only', () => {
  it.each(Object.entries(cases))('%s', (_, { concept = faultyConcept, action, solved, cells }) => {
    const draft = toImport(concept);
    const bench = new Workbench(draft, 'de');
    planAction(bench, action);
    // The edits go into a copy, because the draft is still needed as the state before the action.
    const copy = copyWith(draft, bench.edits);
    // Expects only "−" lines, so a finding that the action newly causes fails the test, as does
    // one that it resolves without being listed. The order has to match that of the model.
    expect(compare(findingsOf(draft), findingsOf(copy))).toEqual(solved.map((finding) => `− ${finding}`));
    // Both sides are sorted, since a case may list its cells in any order. The spread makes a copy
    // because sort works in place and the list is read-only.
    expect(compare(cellsOf(draft), cellsOf(copy)).sort()).toEqual([...cells].sort());
  });
});

it('suggests positions in EVS that the cable already uses, then in unused ones, and warns of EVS that others use', () => {
  // Takes the key of a cable as the model has it, such as "cable:K-1", not the "Cables-2" form
  // that actions use. A key that is not in the model doesn't get as far as suggestEvs.
  const suggestFor = (concept: Concept, key: string) => {
    const survey = surveyOf(toImport(concept), 'de');
    const { assignments, note } = suggestEvs(
      survey,
      found(survey.model.cables.find((cable) => cable.key === key)),
      'de',
    );
    // Writes a suggestion as tube, EVS, cassette and position: "6: 1 3B" puts tube 6 onto position
    // B of cassette 3 in EVS 1. The note comes last, even if it is empty, so each expected list
    // has to end with it.
    return [
      ...assignments.map(
        ({ hkBd, evsNumber, cassetteNumber, positionCode }) =>
          `${hkBd}: ${evsNumber} ${cassetteNumber}${positionCode}`,
      ),
      note,
    ];
  };
  // Tube 6 gets the free position next to tube 5, the same one that the case with two tubes on one
  // position assigns by hand. Tubes 11 and 12 get no suggestion, only a mention in the note.
  expect(suggestFor(faultyConcept, 'cable:K-1')).toEqual([
    '6: 1 3B',
    expect.stringMatching(/^Für HK-Bd 11–12 ist noch nichts entschieden/),
  ]);
  // All four tubes fit into EVS 4, filling A and B of a cassette before the next one. Nothing has
  // to be shared, so the note is empty.
  expect(suggestFor(faultyConcept, 'cable:K-7')).toEqual(['1: 4 1A', '2: 4 1B', '3: 4 2A', '4: 4 2B', '']);
  // Keeps only the first two rows of the sheet, so EVS 4 is no longer available and the cable has
  // to move to EVS that others use.
  const withoutLast = { ...faultyConcept, EVS: faultyConcept.EVS.slice(0, 2) };
  // Three positions are left for four tubes: one in EVS 1 and two in EVS 2. Tube 4 therefore gets
  // none, and the note has to name the other cables first and then the tube without a position.
  expect(suggestFor(withoutLast, 'cable:K-7')).toEqual([
    '1: 1 3B',
    '2: 2 3A',
    '3: 2 3B',
    expect.stringMatching(/auch HK 1, VK 402 nutzt.*Für HK-Bd 4 ist keine Position frei/),
  ]);
});
