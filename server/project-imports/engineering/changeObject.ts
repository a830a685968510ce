/*
 * Writes the edited fields of one object into its row, with a branch for each kind because the
 * sheets name their columns differently. The id is resolved to a row first, a new address is
 * checked where the sheet has one, and then the cells are set. The returned sentence takes the
 * object's name from the row, not from the action.
 */
import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import type { Row } from '../Reading.ts';
import { MADE_POP_ID } from '../workbook/recordIds.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';
import { definePop, listPopCables } from './definePop.ts';

/** Corrects the name, address, type and note of an object. */
export function changeObject(bench: Workbench, action: ActionOf<'UPDATE_OBJECT_METADATA'>): Sentence {
  const { objectKind, objectId: id, number, address: Address, city: City, type, note: Note } = action;
  const object = (name: string): Sentence => ({ code: 'OBJECT_CHANGED', values: { object: name } });
  switch (objectKind) {
    case 'POP': {
      // This id goes to definePop instead of a row lookup. A type other than MFG, in upper or
      // lower case, becomes POP.
      if (id === MADE_POP_ID) {
        return definePop(bench, {
          popNumber: number ?? bench.model.pops[0]?.designation ?? '',
          physicalType: type?.toUpperCase() === 'MFG' ? 'MFG' : 'POP',
          ...{ address: Address ?? '', city: City ?? '', note: Note },
          linkCableIds: listPopCables(bench),
        });
      }
      const row = bench.record('PoP', id);
      checkStreet(row, Address);
      bench.set(row, { PopNumber: number, PhysicalType: type, Address, City, Note });
      return object(row.text('PopNumber'));
    }
    case 'SCHACHT': {
      const row = bench.record('Schacht', id);
      checkStreet(row, Address);
      bench.set(row, { Number: number, Address, City, Note });
      return object(row.text('Number'));
    }
    case 'KVZ': {
      const row = bench.record('KVz', id);
      checkStreet(row, Address);
      bench.set(row, { Number: number, HousingType: type, Address, City, Note });
      return object(row.text('Number'));
    }
    case 'MUFFE': {
      const row = bench.record('Muffe', id);
      bench.set(row, { Designation: number, MuffeType: type, Note });
      return object(row.text('Designation'));
    }
    case 'CABLE': {
      const row = bench.record('Cables', id);
      // The editor shows a dash for a missing name.
      bench.set(row, { Designation: number === '—' ? undefined : number, CableType: type, Note });
      return object(row.text('Designation'));
    }
  }
}

/** Refuses a new address that has only a house number or postal code instead of a street. */
function checkStreet(row: Row<'PoP' | 'Schacht' | 'KVz'>, address = ''): void {
  // Matches "12 a, Berlin" and "10115", but not "12 Hauptweg", where more letters follow the first
  // one. An empty address passes because a leading digit is required.
  const isBare = /^\d[\d\s–/+-]*\p{L}?(?:,|$)/u.test(address);
  // A bare address that is already in the cell passes, so the other fields stay editable.
  if (isBare && address !== row.text('Address')) throw new Impossible({ code: 'STREET_MISSING' });
}
