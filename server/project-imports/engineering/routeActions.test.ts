/*
 * Plans actions on a workbench and compares the cells they write with an exact list, without
 * carrying them out. The first test enters the address of a POP in concepts with other faults and
 * expects no edits outside the row of the POP. The second empties the id of an object and expects
 * the route action to restore just that id.
 */
import { expect, it } from 'vitest';
import { found } from '../../Refusal.ts';
import { letterOf, type SheetName } from '../../records/sheets.ts';
import { type Concept, changeCell } from '../samples/Concept.ts';
import { soundConcept } from '../samples/soundConcept.ts';
import { toImport } from '../samples/toImport.ts';
import { Workbench } from '../workbook/Workbench.ts';
import { describeWorkspace } from './describeWorkspace.ts';
import { planAction } from './planAction.ts';

type Planned = Parameters<typeof planAction>[1];

/** Lists the cells that an action writes: "KVz 2 A: KVz-1". */
function editsOf(concept: Concept, action: Planned): string[] {
  const bench = new Workbench(toImport(concept), 'de');
  planAction(bench, action);
  // Added rows are listed as well, so an action that appends a row by surprise fails the test. The
  // cells come first, in the order of the workbench, and the tests compare that order.
  const { cells, addedRows } = bench.edits;
  return [
    ...cells.map(({ sheet, row, column, value }) => `${sheet} ${row} ${column}: ${value}`),
    ...addedRows.map(({ sheet, row }) => `new ${sheet} ${row}`),
  ];
}

const confirmOverwrite = false;
/**
 * Apart from the address, these values have to agree with the POP in the sound concept. Any other
 * difference would be one more edit and break the cases that expect none.
 */
const definePop: Planned = {
  ...{ kind: 'DEFINE_POP', confirmOverwrite, popNumber: 'PoP-01', physicalType: 'POP' },
  ...{ address: 'Marktplatz 1', city: 'Musterstadt', note: '', linkCableIds: ['Cables-2', 'Cables-6'] },
};
const address = `PoP 2 ${letterOf('PoP', 'Address')}: Marktplatz 1`;

// The edits of a case are those expected before the address. Only the POP without id and number
// has some: both are filled in, as P-1 and PoP-01.
it.each<[fault: string, concept: Concept, edits: readonly string[]]>([
  [
    'the connection of a trunk cable misspells the cable’s id',
    changeCell(soundConcept, 'Connections', 2, 'CableId', 'K1'),
    [],
  ],
  ['a trunk cable has the id of another cable', changeCell(soundConcept, 'Cables', 6, 'CableId', 'K-2'), []],
  ['a trunk cable has no id', changeCell(soundConcept, 'Cables', 2, 'CableId', ''), []],
  [
    'the POP has neither id nor number',
    { ...soundConcept, PoP: [['', '', 'POP', '', 'Musterstadt', '', 'CONFIRMED']] },
    ['PoP 2 A: P-1', 'PoP 2 B: PoP-01'],
  ],
])('changes only the row of the POP when its address is entered, even if %s', (_, concept, edits) => {
  expect(editsOf(concept, definePop)).toEqual([...edits, address]);
});

/**
 * The literal types from "as const" are needed for the action. The test also compares with this
 * very object to choose the connection type, so a case has to pass the constant and not a copy.
 */
const trunk = { fromType: 'PoP', fromId: 'PoP-2', toType: 'Muffe', toId: 'Muffe-2' } as const;
const branch = { fromType: 'Muffe', fromId: 'Muffe-2', toType: 'KVz', toId: 'KVz-2' } as const;

it.each<[sheet: SheetName, cableId: string, ends: typeof trunk | typeof branch]>([
  ['PoP', 'Cables-2', trunk],
  ['Muffe', 'Cables-2', trunk],
  ['KVz', 'Cables-5', branch],
])('gives an object in the sheet %s the id to which its cable refers', (sheet, cableId, ends) => {
  // Splits the id off the first line, which is row 2 of the sheet. The cables keep referring to
  // the old id.
  const [[id = '', ...line] = [], ...others] = soundConcept[sheet];
  // Describes the intact concept, so the action repeats the values the cable already has. Then the
  // missing id is all that is left to write.
  const { cables } = describeWorkspace(toImport(soundConcept), 'de');
  const cable = found(cables.find((known) => known.id === cableId));
  const edits = editsOf(
    { ...soundConcept, [sheet]: [['', ...line], ...others] },
    {
      ...{ kind: 'UPDATE_CABLE_TOPOLOGY', confirmOverwrite, cableId, ...ends, confirmConnection: true },
      connectionType: ends === trunk ? 'TRUNK' : 'BRANCH',
      microductCount: cable.microductCount ?? '',
      microductDiameterMm: cable.microductDiameterMm ?? '',
      designLengthMeters: cable.designLengthMeters ?? '',
      ...{ microductColor: cable.microductColor, cableColor: cable.cableColor, note: cable.note },
    },
  );
  // The id has to be the one taken out above; a newly made id would leave the cable without its
  // end.
  expect(edits).toEqual([`${sheet} 2 A: ${id}`]);
});
