/*
 * Builds one EVS unit per record of the EVS sheet. Cable designations by id and splice rows by EVS
 * key are looked up first, and the units are then assembled from these and the cells of their own
 * row. The cassettes get a fixed layout with two position codes, and sheetSlots stays empty here.
 */
import type { CassetteNumber, ImportEvsUnit } from '../../src/core/contracts/importModel.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { writeFibersAt } from './fibersAt.ts';
import type { Reading } from './Reading.ts';
import { checkUnique, readCount, readNote, readNumber } from './readCells.ts';
import type { PopReading } from './readPop.ts';
import { keyOf } from './recordKeys.ts';

export function readEvsUnits(reading: Reading, pop: PopReading): ImportEvsUnit[] {
  const records = reading.records('EVS');
  checkUnique(reading, records, 'EvsNumber');
  const designations = new Map(
    reading.rows('Cables').map((row) => [row.text('CableId'), row.text('Designation')]),
  );
  // All units share the first POP. Without one, the key is built from a dash, so popKey is still
  // filled.
  const popKey = pop.pops[0]?.key ?? keyOf('PoP', '—');
  // Grouped by keyOf rather than the bare EvsId, because the lookup below uses the key of the
  // record.
  const splices = groupBy(reading.rows('EVSSpliceMap'), (row) => keyOf('EVS', row.text('EvsId')));
  return records.map(({ row, key }) => {
    const own = splices.get(key) ?? [];
    return {
      key,
      popKey,
      number: readNumber(reading, { row, column: 'EvsNumber', objectKey: key }) ?? row.number,
      panelNumber: readCount(reading, { row, column: 'PanelNumber', objectKey: key }, 1),
      cableHints: [...new Set(own.flatMap((splice) => designations.get(splice.text('CableId')) || []))],
      cassettes: cassetteNumbers.map((number) => ({
        number,
        positions: [
          { code: 'A', rezizRangeInCassette: '1–12', rezizRangeInEvs: writeFibersAt(number, 'A') },
          { code: 'B', rezizRangeInCassette: '13–24', rezizRangeInEvs: writeFibersAt(number, 'B') },
        ],
      })),
      sheetSlots: [],
      note: readNote(reading, row, key),
      lineage: reading.lineage(row, key),
    };
  });
}

const cassetteNumbers: readonly CassetteNumber[] = [1, 2, 3];
