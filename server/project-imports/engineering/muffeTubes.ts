import type { ImportCable } from '../../../src/core/contracts/importModel.ts';
import type { Row } from '../Reading.ts';
import { keyOf } from '../recordKeys.ts';
import type { Workbench } from '../workbook/Workbench.ts';

/** A tube as a panel identifies it. The id of the cable may be empty, and the number null. */
export interface MeantTube {
  readonly cableId: string;
  readonly number: number | null;
}

/** Returns the cells of a row that identify the tubes it splices. */
export function nameTubes(bench: Workbench, incoming: MeantTube, outgoing: MeantTube) {
  return {
    IncomingCableId: idOf(bench, incoming),
    IncomingHkBd: incoming.number,
    OutgoingCableId: idOf(bench, outgoing),
    OutgoingBd: outgoing.number,
  };
}

/** Returns two tubes in the direction of light through a closure, whichever was named first. */
export function orderTubes(
  bench: Workbench,
  muffe: Row<'Muffe'>,
  one: MeantTube,
  other: MeantTube,
): [incoming: MeantTube, outgoing: MeantTube] {
  const arrives = (tube: MeantTube) =>
    cableOf(bench, tube)?.endB.key === keyOf('Muffe', muffe.text('MuffeId'));
  return arrives(other) && !arrives(one) ? [other, one] : [one, other];
}

/** Returns the id of the cabinet where the tube's cable ends, or null. */
export function findTargetKvz(bench: Workbench, tube: MeantTube): string | null {
  const end = cableOf(bench, tube)?.endB;
  const kvz = bench.rows('KVz').find((row) => keyOf('KVz', row.text('KvzId')) === end?.key);
  return kvz?.text('KvzId') ?? null;
}

export function leadsToMuffe(bench: Workbench, tube: MeantTube): boolean {
  return cableOf(bench, tube)?.endB.kind === 'MUFFE';
}

/** Removes tubes from the reserves of their closure, since other rows now splice them. */
export function freeTubes(
  bench: Workbench,
  muffe: Row<'Muffe'>,
  tubes: readonly MeantTube[],
  splicedIn: ReadonlySet<number> = new Set(),
): void {
  const freed = new Set(tubes.map((tube) => `${idOf(bench, tube)} ${tube.number}`));
  for (const row of bench.rows('SpliceMap')) {
    const isHere = row.text('MuffeId') === muffe.text('MuffeId') && !splicedIn.has(row.number);
    if (!isHere || row.text('SpliceType').toUpperCase() !== 'RESERVE') continue;
    const incoming = `${row.text('IncomingCableId')} ${row.text('IncomingHkBd')}`;
    const outgoing = `${row.text('OutgoingCableId')} ${row.text('OutgoingBd')}`;
    if (!freed.has(incoming) && !freed.has(outgoing)) continue;
    const isLeft = (tube: string) => tube.trim() !== '' && !freed.has(tube);
    if (isLeft(incoming)) bench.set(row, { OutgoingCableId: null, OutgoingBd: null });
    else if (isLeft(outgoing)) bench.set(row, { IncomingCableId: null, IncomingHkBd: null });
    else bench.clear(row);
  }
}

function idOf(bench: Workbench, { cableId }: MeantTube): string | null {
  return cableId === '' ? null : bench.record('Cables', cableId).text('CableId');
}

function cableOf(bench: Workbench, tube: MeantTube): ImportCable | undefined {
  const key = keyOf('Cables', idOf(bench, tube) ?? '');
  return bench.model.cables.find((cable) => cable.key === key);
}
