import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { sortNumbers } from '../listNumbers.ts';
import type { Row } from '../Reading.ts';
import { FIBERS_PER_TUBE } from '../readCables.ts';
import { toCount } from '../Survey.ts';
import { Impossible, type Workbench } from '../workbook/Workbench.ts';

/** Mends a cable that has fewer tubes than its splices name: by more fibres, or by counting its tubes from 1 on. */
export function fixCapacity(bench: Workbench, action: ActionOf<'FIX_CABLE_CAPACITY_OR_RENUMBER'>): Sentence {
  const row = bench.record('Cables', action.cableId);
  const cable = row.text('Designation');
  const count = toCount(row.text('RezizCount')) ?? 0;
  if (action.mode === 'RENUMBER_TUBES') {
    renumber(bench, row, Math.floor(count / FIBERS_PER_TUBE));
    return { code: 'TUBES_RENUMBERED', values: { cable } };
  }
  const fibers = action.newRezizCount;
  if (fibers <= count || fibers % FIBERS_PER_TUBE !== 0) {
    throw new Impossible({ code: 'CABLE_NOT_ENLARGED', values: { cable, count } });
  }
  bench.set(row, { RezizCount: fibers });
  return { code: 'CABLE_ENLARGED', values: { cable, fibers } };
}

/** Where splices name a tube that the cable lacks, their order tells which one is meant. */
function renumber(bench: Workbench, row: Row<'Cables'>, tubeCount: number): void {
  const id = row.text('CableId');
  const uses = [
    ...bench.rows('EVSSpliceMap').flatMap((line) => {
      const write = (HkBd: number) => bench.set(line, { HkBd });
      return line.text('CableId') === id ? { place: '', number: toCount(line.text('HkBd')), write } : [];
    }),
    ...bench.rows('SpliceMap').flatMap((line) => {
      const place = line.text('MuffeId');
      const incoming = {
        ...{ place, number: toCount(line.text('IncomingHkBd')) },
        write: (IncomingHkBd: number) => bench.set(line, { IncomingHkBd }),
      };
      const outgoing = {
        ...{ place, number: toCount(line.text('OutgoingBd')) },
        write: (OutgoingBd: number) => bench.set(line, { OutgoingBd }),
      };
      return [
        line.text('IncomingCableId') === id ? incoming : [],
        line.text('OutgoingCableId') === id ? outgoing : [],
      ].flat();
    }),
  ];
  // The other end of the cable may well count right.
  const places = new Set(uses.filter(({ number }) => (number ?? 0) > tubeCount).map(({ place }) => place));
  const wrong = uses.filter(({ place }) => places.has(place));
  const numbers = sortNumbers(wrong.flatMap(({ number }) => number ?? []));
  if (numbers.length > tubeCount) {
    const values = { cable: row.text('Designation'), count: numbers.length, tubes: tubeCount };
    throw new Impossible({ code: 'TOO_MANY_TUBES', values });
  }
  for (const { number, write } of wrong) if (number !== null) write(numbers.indexOf(number) + 1);
}
