/*
 * Records which tube feeds each spliced tube and how tubes in the two splice tables are used, then
 * returns a lookup that follows a tube upstream and takes the use found at the far end of that
 * path.
 */
import type { Reading } from './Reading.ts';
import { keyOf } from './recordKeys.ts';

type TubeUse = 'ACTIVE' | 'WIRED_RESERVE' | 'UNWIRED_RESERVE';

/** What becomes of a cable's tube further down, after the splices that lead to it from the POP. */
export function readTubeUses(reading: Reading): (cableKey: string, tube: number) => TubeUse | null {
  const sources = new Map<string, string>();
  const uses = new Map<string, TubeUse>();
  for (const row of reading.rows('SpliceMap')) {
    const tube = tubeOf(row.text('OutgoingCableId'), row.text('OutgoingBd'));
    if (row.text('SpliceType').toUpperCase() === 'RESERVE') uses.set(tube, 'UNWIRED_RESERVE');
    else sources.set(tube, tubeOf(row.text('IncomingCableId'), row.text('IncomingHkBd')));
  }
  for (const row of reading.rows('EVSSpliceMap')) {
    const reserve = row.text('EvsId') === '' ? 'UNWIRED_RESERVE' : 'WIRED_RESERVE';
    const use = row.text('ReserveStatus').toUpperCase() === 'RESERVE' ? reserve : 'ACTIVE';
    uses.set(tubeOf(row.text('CableId'), row.text('HkBd')), use);
  }
  return (cableKey, tube) => {
    let place = `${cableKey} ${tube}`;
    const path = new Set([place]);
    // A set also visits what is added during the loop but takes no value twice, so the walk goes
    // on to the source and ends even if splices form a circle.
    for (const step of path) {
      place = step;
      const source = sources.get(step);
      if (source !== undefined) path.add(source);
    }
    return uses.get(place) ?? (path.size > 1 ? 'ACTIVE' : null);
  };
}

function tubeOf(cableId: string, tube: string): string {
  return `${keyOf('Cables', cableId)} ${tube}`;
}
