import type { Row } from '../Reading.ts';
import { keyOf } from '../recordKeys.ts';
import type { Workbench } from '../workbook/Workbench.ts';

const tubeColumns = [
  { cable: 'IncomingCableId', tube: 'IncomingHkBd' },
  { cable: 'OutgoingCableId', tube: 'OutgoingBd' },
] as const;

/** A tube as the cells of EVSSpliceMap identify it. */
interface NamedTube {
  readonly CableId: string;
  readonly HkBd: string;
}

/**
 * Updates the POP's rows after splices of a closure were corrected to name other tubes. If another row of the POP
 * already has the new tube, both rows swap their tubes.
 */
export function followAtPop(bench: Workbench, corrected: Workbench, spliceRows: readonly number[]): void {
  const atPop = bench.rows('EVSSpliceMap').map((row) => {
    return { row, tube: { CableId: row.text('CableId'), HkBd: row.text('HkBd') } };
  });
  const taken = new Set(atPop.map(({ tube }) => nameOf(tube)));
  // If other splices still name the former tube, it was only named once too often, and its row at the POP is right.
  const spliced = new Set(corrected.rows('SpliceMap').flatMap((row) => listTubes(row).map(nameOf)));
  const moves = new Map<string, NamedTube>();
  const origins = new Map<string, NamedTube>();
  for (const number of spliceRows) {
    const tubes = listTubes(corrected.row('SpliceMap', number));
    for (const [index, from] of listTubes(bench.row('SpliceMap', number)).entries()) {
      const to = tubes[index];
      if (to === undefined || spliced.has(nameOf(from)) || !isAtPop(corrected, to)) continue;
      if (taken.has(nameOf(to)) && !isAtPop(corrected, from)) continue;
      moves.set(nameOf(from), to);
      origins.set(nameOf(to), from);
    }
  }
  for (const { row, tube } of atPop) {
    const to = moves.get(nameOf(tube)) ?? origins.get(nameOf(tube));
    if (to) bench.set(row, { ...to });
  }
}

function listTubes(row: Row<'SpliceMap'>): NamedTube[] {
  return tubeColumns.map(({ cable, tube }) => ({ CableId: row.text(cable), HkBd: row.text(tube) }));
}

function nameOf({ CableId, HkBd }: NamedTube): string {
  return `${CableId} ${Number(HkBd)}`;
}

function isAtPop({ model }: Workbench, { CableId, HkBd }: NamedTube): boolean {
  const cable = model.cables.find(({ key }) => key === keyOf('Cables', CableId));
  return cable?.endA.kind === 'POP' && cable.tubes.some(({ number }) => number === Number(HkBd));
}
