/*
 * Tests the import from a workbook to the finished model, using a sound concept and small changes
 * to it. Most cases alter a cell or a row, run the import through read and compare the complete
 * list of blocking findings from errorsOf, so a follow-up error fails a test just as a missing one
 * does. The last group ignores the findings and checks only that the model still fits its schema.
 */
import { describe, expect, test } from 'vitest';
import { ImportModel } from '../../src/core/contracts/importModel.ts';
import { type AnyColumn, type SheetName, sheetColumns, sheetNames } from '../records/sheets.ts';
import { buildModel } from './buildModel.ts';
import { type Concept, changeCell, toWorkbook } from './samples/Concept.ts';
import { conceptWithMistakes } from './samples/fiveMistakes.ts';
import { soundConcept } from './samples/soundConcept.ts';

/**
 * Runs the whole import and not just readNetwork, so findings about other sheets, such as
 * SpliceMap, show up as well.
 */
const read = (concept: Concept) => buildModel(toWorkbook(concept), [], 'de');

/** Lists the findings that have to be resolved, as code and cell. */
function errorsOf(concept: Concept): string[] {
  // Findings that don't block are left out, so a concept with mere warnings gives an empty list.
  // An entry reads like "REFERENCE_NOT_FOUND Muffe!3 SchachtId", where 3 is the row in the sheet
  // and not an index.
  return read(concept)
    .issues.filter(({ requiresResolutionBeforeApply }) => requiresResolutionBeforeApply)
    .map(({ code, details }) => `${code} ${details?.sheet}!${details?.row} ${details?.column}`);
}

test('reads the places, cables and EVS of a sound concept', () => {
  const { kvzs, cables, muffes, schachts, evsUnits, issues } = read(soundConcept);
  // Only KVz 202 is fed by a cable of the type POP_TO_KVZ, here K-5, which is what makes it
  // direct.
  expect(
    kvzs.map(({ number, incomingCableKey, isDirectFromPop }) => [number, incomingCableKey, isDirectFromPop]),
  ).toEqual([
    ['KVz 201', 'cable:K-4', false],
    ['KVz 202', 'cable:K-5', true],
    ['KVz 203', 'cable:K-6', false],
  ]);
  // Groups belong to cables that end at a cabinet. The first three cables end at a closure, so
  // their lists are empty although they have tubes.
  expect(cables.map((cable) => [cable.connectionType, cable.tubeCount, cable.kvzActiveGroups])).toEqual([
    ['MUFFE_TO_POP', 8, []],
    ['MUFFE_TO_MUFFE', 4, []],
    ['MUFFE_TO_MUFFE', 4, []],
    ['MUFFE_TO_KVZ', 2, [1, 2]],
    ['POP_TO_KVZ', 2, [1, 2]],
    ['KVZ_TO_KVZ', 1, [1]],
  ]);
  expect(cables[3]).toMatchObject({
    endA: { kind: 'MUFFE', key: 'muffe:M-1' },
    endB: { kind: 'KVZ', key: 'kvz:KVz-1' },
    cableColor: 'BLACK',
    microduct: { color: 'YELLOW', ductCount: 12, diameterMm: 7, isConduitOnly: false },
  });
  // K-6 starts at the cabinet KVz-1, which K-4 feeds, so K-4 is the cable upstream of it.
  expect(cables[5]?.loopUpstreamCableKey).toBe('cable:K-4');
  expect(muffes[2]).toMatchObject({ schachtKey: 'schacht:S-3', schachtNumber: 'S-103' });
  // A Schacht counts as house distribution only if it has closures and all of them have that role.
  // Here this holds for the third.
  expect(schachts.map(({ isHouseDistributionOnly }) => isHouseDistributionOnly)).toEqual([
    false,
    false,
    true,
  ]);
  expect(evsUnits[0]).toMatchObject({ popKey: 'pop:P-1', cableHints: ['HK 1'] });
  // Other findings may occur too, and their order doesn't matter.
  expect(issues.map(({ severity, code }) => `${severity} ${code}`)).toEqual(
    expect.arrayContaining(['WARNING CONDUIT_NO_MICRODUCT_COLOR', 'INFO TRANSIT_MUFFE_DETECTED']),
  );
});

test('separates the reserves of a cabinet by whether they are wired at the POP', () => {
  // The closure keeps tube 2 in reserve. Tube 1 is spliced, but marked as a reserve at the POP.
  const [first = [], , ...others] = soundConcept.SpliceMap;
  // Split off so that its first row can be replaced while the remaining rows stay as they are.
  const [active = [], ...positions] = soundConcept.EVSSpliceMap;
  // The second splice row gives way to two reserve rows, one for tube 2 of K-1 and one for tube 2
  // of K-4. The POP row is copied before cell 7 is overwritten, since soundConcept is shared by
  // the other tests and mustn't change.
  const { cables, issues } = read({
    ...soundConcept,
    SpliceMap: [first, ['M-1', 'K-1', 2, '', '', 'RESERVE'], ['M-1', '', '', 'K-4', 2, 'RESERVE'], ...others],
    EVSSpliceMap: [Object.assign([...active], { 7: 'RESERVE' }), ...positions],
    KVz: soundConcept.KVz.map(([id = '', number = '', address = '', city = '']) => [
      id,
      number,
      address,
      city,
      '',
      1,
    ]),
  });
  expect(issues.filter((issue) => issue.requiresResolutionBeforeApply)).toEqual([]);
  // In the sound concept both groups of K-4 are active. Here group 1 is still spliced through to
  // the POP and becomes a wired reserve, while group 2 ends at the closure and becomes an unwired
  // one.
  expect(cables.find(({ key }) => key === 'cable:K-4')).toMatchObject({
    kvzActiveGroups: [],
    kvzReserveWiredGroups: [1],
    kvzReserveUnwiredGroups: [2],
  });
});

describe('reports exactly one error for a wrong cell in', () => {
  // The row counts as in the sheet, so 2 is the first record. The reported cell may differ from
  // the changed one: with FromType "PoP" in row 3 the type itself is valid, but no POP has the id
  // in FromId, so the error points there.
  test.each<[SheetName, row: number, AnyColumn, value: string | number, error: string]>([
    ['Schacht', 2, 'SchachtId', '', 'VALUE_MISSING Schacht!2 SchachtId'],
    ['Schacht', 2, 'Number', '', 'VALUE_MISSING Schacht!2 Number'],
    ['Schacht', 3, 'Number', 'S-101', 'VALUE_REPEATED Schacht!3 Number'],
    ['KVz', 4, 'KvzId', 'KVz-1', 'VALUE_REPEATED KVz!4 KvzId'],
    ['KVz', 3, 'Address', '', 'ADDRESS_MISSING KVz!3 Address'],
    ['KVz', 2, 'HeaderFibers', 36, 'HEADER_DETAIL_MISMATCH KVz!2 HeaderFibers'],
    ['KVz', 3, 'HeaderBundles', 1, 'HEADER_DETAIL_MISMATCH KVz!3 HeaderBundles'],
    ['KVz', 3, 'PlannedCassettes', 'zwei', 'NUMBER_UNREADABLE KVz!3 PlannedCassettes'],
    ['PoP', 2, 'Address', '', 'ADDRESS_MISSING PoP!2 Address'],
    ['Muffe', 3, 'SchachtId', 'S-9', 'REFERENCE_NOT_FOUND Muffe!3 SchachtId'],
    ['Muffe', 3, 'MuffeType', 'Abzweig', 'VALUE_UNKNOWN Muffe!3 MuffeType'],
    ['Cables', 5, 'CableId', '', 'VALUE_MISSING Cables!5 CableId'],
    ['Cables', 5, 'Designation', 'HK 1', 'VALUE_REPEATED Cables!5 Designation'],
    ['Cables', 2, 'RezizCount', 50, 'REZIZ_COUNT_UNREADABLE Cables!2 RezizCount'],
    ['Cables', 2, 'DesignLengthMeters', '1.420', 'NUMBER_AMBIGUOUS Cables!2 DesignLengthMeters'],
    ['Cables', 2, 'DesignLengthMeters', '1,420', 'NUMBER_AMBIGUOUS Cables!2 DesignLengthMeters'],
    ['Cables', 2, 'DesignLengthMeters', '413 (J2:J3)', 'NUMBER_SHARED Cables!2 DesignLengthMeters'],
    ['KVz', 2, 'HaCount', '7 (I2:I3)', 'NUMBER_SHARED KVz!2 HaCount'],
    ['KVz', 2, 'Number', '01.02.2026', 'DATE_FOR_NAME KVz!2 Number'],
    ['KVz', 2, 'KvzId', '01.02.2026', 'DATE_FOR_NAME KVz!2 KvzId'],
    ['Connections', 5, 'ToId', '01:02', 'DATE_FOR_NAME Connections!5 ToId'],
    ['KVz', 3, 'Number', 'KVZ 201', 'VALUE_REPEATED KVz!3 Number'],
    ['Cables', 2, 'CableColor', 'lila', 'UNKNOWN_CABLE_COLOR Cables!2 CableColor'],
    ['Cables', 2, 'MicroductColor', 'neon', 'UNKNOWN_MICRODUCT_COLOR Cables!2 MicroductColor'],
    ['Connections', 5, 'CableId', 'K-9', 'REFERENCE_NOT_FOUND Connections!5 CableId'],
    ['Connections', 3, 'CableId', 'K-1', 'AMBIGUOUS_CABLE_CONNECTION Connections!3 CableId'],
    ['Connections', 3, 'FromType', 'Mast', 'VALUE_UNKNOWN Connections!3 FromType'],
    ['Connections', 3, 'FromType', 'PoP', 'POP_REFERENCE_NOT_FOUND Connections!3 FromId'],
    ['Connections', 5, 'ToId', '', 'INVALID_CABLE_ENDPOINTS Connections!5 ToId'],
    ['Connections', 2, 'FromType', '', 'INVALID_CABLE_ENDPOINTS Connections!2 FromType'],
    ['Connections', 5, 'ToId', 'KVz-9', 'REFERENCE_NOT_FOUND Connections!5 ToId'],
    ['Connections', 3, 'ToId', 'M-1', 'INVALID_CONNECTION_ORIENTATION Connections!3 ToId'],
    ['Connections', 2, 'ConnectionType', 'LOOP', 'CONNECTION_TYPE_MISMATCH Connections!2 ConnectionType'],
    [
      'Connections',
      2,
      'ReviewStatus',
      'REVIEW_REQUIRED',
      'SOURCE_CONNECTION_REVIEW_REQUIRED Connections!2 ReviewStatus',
    ],
    ['EVS', 3, 'EvsNumber', 1, 'VALUE_REPEATED EVS!3 EvsNumber'],
    ['EVS', 3, 'EvsNumber', 'zwei', 'NUMBER_UNREADABLE EVS!3 EvsNumber'],
  ])('%s, row %i, %s: "%s"', (sheet, row, column, value, error) => {
    // Compares the whole list, because a wrong cell mustn't cause further errors in rows that
    // refer to it.
    expect(errorsOf(changeCell(soundConcept, sheet, row, column, value))).toEqual([error]);
  });
});

test.each(['Schacht', 'KVz', 'Muffe', 'Cables', 'EVS'] as const)(
  'reports a copied row of %s only as a copy',
  (sheet) => {
    for (const [id = '', ...line] of soundConcept[sheet]) {
      // The second pass copies the id in lower case, such as "kvz-1" for "KVz-1", and expects the
      // same error, so ids have to be compared regardless of case.
      for (const copied of [id, String(id).toLowerCase()]) {
        const concept = { ...soundConcept, [sheet]: [...soundConcept[sheet], [copied, ...line]] };
        const [column] = sheetColumns[sheet];
        // The header takes row 1 and records start at row 2, so the appended copy lands at length
        // + 2. With three cabinets that is row 5.
        const row = soundConcept[sheet].length + 2;
        // The copy also repeats the number or designation of its original. Only the repeated id
        // may be reported, not these consequences.
        expect(errorsOf(concept)).toEqual([`VALUE_REPEATED ${sheet}!${row} ${column}`]);
      }
    }
  },
);

test('reports five mistakes in the order of the sheets', () => {
  // The order is that of the sheets, not of reading: readNetwork reads closures before cabinets,
  // yet the finding in KVz comes first.
  expect(errorsOf(conceptWithMistakes)).toEqual([
    'ADDRESS_MISSING KVz!3 Address',
    'REFERENCE_NOT_FOUND Muffe!3 SchachtId',
    'UNKNOWN_MICRODUCT_COLOR Cables!5 MicroductColor',
    'SOURCE_CONNECTION_REVIEW_REQUIRED Connections!3 ReviewStatus',
    'UNKNOWN_SPLICE_STATUS SpliceMap!3 SpliceType',
  ]);
});

describe('checks a network with', () => {
  // These are the sheet rows 2 to 7, so k4 is Connections!5, and a row added after k6 is
  // Connections!8.
  const [k1 = [], k2 = [], k3 = [], k4 = [], k5 = [], k6 = []] = soundConcept.Connections;
  const cable = ['K-7', 'VK 7', 12, 'Verteilerkabel', 'schwarz', '12x7 rosa'];
  // The id doubles as the number, which keeps the number unique among the cabinets.
  const kvz = (id: string) => [id, id, 'Lindenweg 30', 'Musterstadt', '', 1];
  // Adds the cable K-7 between two cabinets, and of the new cabinets only those it touches. An
  // untouched one would add a KVZ_WITHOUT_CABLE error to the case. For example, KVz-3 to KVz-4
  // adds KVz-4 alone, and KVz-3 to KVz-1 adds none.
  const withLoop = (from: string, to: string): Concept => ({
    ...soundConcept,
    KVz: [...soundConcept.KVz, kvz('KVz-4'), kvz('KVz-5')].filter(
      ([id]) => !['KVz-4', 'KVz-5'].includes(String(id)) || [from, to].includes(String(id)),
    ),
    Cables: [...soundConcept.Cables, cable],
    Connections: [...soundConcept.Connections, ['K-7', 'KVz', from, 'KVz', to]],
  });

  // Where a connection row exists, the error points to it; a cable with no such row is reported at
  // its own row in Cables. In the ring, K-6 already leads from KVz-1 to KVz-3, so K-7 back to
  // KVz-1 closes it and is the one reported.
  test.each<[string, Concept, errors: string[]]>([
    [
      'a cable without a connection',
      { ...soundConcept, Connections: [k1, k2, k3, k5, k6] },
      ['INVALID_CABLE_ENDPOINTS Cables!5 CableId'],
    ],
    [
      'a cable from a cabinet to a closure',
      { ...soundConcept, Connections: [k1, k2, k3, ['K-4', 'KVz', 'KVz-1', 'Muffe', 'M-1'], k5, k6] },
      ['REVERSED_CONNECTION_ORIENTATION Connections!5 FromId'],
    ],
    [
      'a cable from a cabinet to the POP',
      { ...soundConcept, Connections: [k1, k2, k3, k4, ['K-5', 'KVz', 'KVz-2', 'PoP', 'P-1'], k6] },
      ['REVERSED_CONNECTION_ORIENTATION Connections!6 FromId'],
    ],
    [
      'a cable from the POP to itself',
      { ...soundConcept, Connections: [k1, k2, k3, k4, ['K-5', 'PoP', 'P-1', 'PoP', 'P-1'], k6] },
      ['INVALID_CONNECTION_ORIENTATION Connections!6 ToId'],
    ],
    [
      'a cable between closures, entered towards the POP',
      { ...soundConcept, Connections: [k1, ['K-2', 'Muffe', 'M-2', 'Muffe', 'M-1'], k3, k4, k5, k6] },
      ['REVERSED_CONNECTION_ORIENTATION Connections!3 FromId'],
    ],
    [
      'a cable entered towards the POP, a missing end and a copied row',
      {
        ...soundConcept,
        Connections: [
          k1,
          ['K-2', 'Muffe', 'M-2', 'Muffe', 'M-1'],
          ['K-3', 'Muffe', 'M-2', 'Muffe', 'M-9'],
          ...[k4, k5, k6, k4],
        ],
      },
      [
        'REVERSED_CONNECTION_ORIENTATION Connections!3 FromId',
        'REFERENCE_NOT_FOUND Connections!4 ToId',
        'AMBIGUOUS_CABLE_CONNECTION Connections!8 CableId',
      ],
    ],
    [
      'a chain of closures, all entered towards the POP',
      {
        ...soundConcept,
        Connections: [
          k1,
          ['K-2', 'Muffe', 'M-2', 'Muffe', 'M-1'],
          ['K-3', 'Muffe', 'M-3', 'Muffe', 'M-2'],
          k4,
          k5,
          k6,
        ],
      },
      [
        'REVERSED_CONNECTION_ORIENTATION Connections!3 FromId',
        'REVERSED_CONNECTION_ORIENTATION Connections!4 FromId',
      ],
    ],
    ['one more cabinet in a chain', withLoop('KVz-3', 'KVz-4'), []],
    [
      'a cable from a cabinet that nothing feeds',
      withLoop('KVz-4', 'KVz-5'),
      ['KVZ_LOOP_BROKEN_CONTINUITY Connections!8 FromId'],
    ],
    ['cabinets in a ring', withLoop('KVz-3', 'KVz-1'), ['KVZ_LOOP_CYCLE_DETECTED Connections!8 FromId']],
    [
      'cabinets in a ring and a missing end elsewhere',
      changeCell(withLoop('KVz-3', 'KVz-1'), 'Connections', 4, 'ToId', ''),
      ['INVALID_CABLE_ENDPOINTS Connections!4 ToId', 'KVZ_LOOP_CYCLE_DETECTED Connections!8 FromId'],
    ],
    [
      'a cabinet without a cable',
      { ...soundConcept, KVz: [...soundConcept.KVz, kvz('KVz-4')] },
      ['KVZ_WITHOUT_CABLE KVz!5 KvzId'],
    ],
  ])('%s', (_, concept, errors) => {
    expect(errorsOf(concept)).toEqual(errors);
  });
});

describe('builds a valid model from any content of', () => {
  // Covers a missing value, text that isn't a number, a negative, a fraction, zero, a huge number
  // and a text beyond the length limits.
  const values = ['', '?', '-1', '1.5', '0', '99999999', 'x'.repeat(5000)];
  test.each(sheetNames)('%s', (sheet) => {
    const columns: readonly AnyColumn[] = sheetColumns[sheet];
    for (const column of columns) {
      for (const value of values) {
        // Row 2 is the first one of each sheet, and row 8 a reserve in the splice maps.
        const first = changeCell(soundConcept, sheet, 2, column, value);
        // Both rows get the same value, so a column that has to be unique may hold a repeated
        // value too.
        const model = read(changeCell(first, sheet, 8, column, value));
        // Findings are welcome here, but the model has to stay valid, which means readers must
        // replace unusable values with ones the schema accepts. The message names the column and
        // cuts the value to nine characters because of the very long one.
        expect(ImportModel.safeParse(model).error, `${column}: ${value.slice(0, 9)}`).toBeUndefined();
      }
    }
    // A sheet without records must also give a valid model, even though other sheets still refer
    // to its ids.
    expect(ImportModel.safeParse(read({ ...soundConcept, [sheet]: [] })).error).toBeUndefined();
  });
});
