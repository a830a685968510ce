/*
 * Turns rows of the sheet EVSSpliceMap into lines that tie a tube to a POP and to a splice
 * position or a reserve. A row yields a line only if its POP, its tube and its use can all be
 * determined. One SheetTubes and one EvsPositions serve all rows of a call, and the search for
 * tubes without a row comes last.
 */
import type { ImportPop } from '../../src/core/contracts/importModel.ts';
import { EvsPositions, type PositionUse } from './EvsPositions.ts';
import type { Reading, Row } from './Reading.ts';
import { needsReview, readChoice, readNote } from './readCells.ts';
import type { NetworkReading } from './readNetwork.ts';
import type { PopReading } from './readPop.ts';
import { keyOf } from './recordKeys.ts';
import { SheetTubes } from './SheetTubes.ts';
import type { Tube } from './Tube.ts';

/** What a row of the sheet EVSSpliceMap does with a tube at the POP. */
export type EvsLine = {
  readonly key: string;
  readonly row: Row<'EVSSpliceMap'>;
  readonly pop: ImportPop;
  readonly tube: Tube;
  readonly isReserve: boolean;
  readonly note: string | null;
} & (PositionUse | { readonly kind: 'RESERVE'; readonly referenceEvsNumber: number | null });

/**
 * Returns the rows that identify a tube and what happens to it. Reports mistakes in the others, and tubes without a
 * row.
 */
export function readEvsSpliceMap(reading: Reading, { pops }: PopReading, network: NetworkReading): EvsLine[] {
  const popsByKey = new Map(pops.map((pop) => [pop.key, pop]));
  const cables = new Map(network.cables.map((cable) => [cable.key, cable]));
  const sheetTubes = new SheetTubes<'EVSSpliceMap'>(reading, network);
  const positions = new EvsPositions(reading, network.evsUnits);
  const lines = reading.rows('EVSSpliceMap').flatMap((row): EvsLine[] => {
    // A cable that is unknown, or that starts at something other than a POP, falls back to the
    // first POP.
    const start = cables.get(keyOf('Cables', row.text('CableId')))?.endA;
    // If a cable begins at a POP that isn't linked yet, its rows are skipped until then.
    const pop = start?.kind === 'POP' ? popsByKey.get(start.key) : pops[0];
    const tube = sheetTubes.take(pop && placeOf(pop), { row, cable: 'CableId', tube: 'HkBd' });
    const use = readUse(reading, row, positions);
    // Tube and use are both read before this check, so mistakes in either are reported even if the
    // other fails.
    if (!(pop && tube && use)) return [];
    const note = readNote(reading, row, tube.cable.key);
    return [{ key: `evs-splice:${row.number}`, row, pop, tube, note, ...use }];
  });
  // Has to follow the loop above, which takes the tubes that do have a row. Cables that start
  // elsewhere are skipped, as popsByKey lacks their endA key.
  for (const cable of network.cables) {
    const pop = popsByKey.get(cable.endA.key);
    if (pop) sheetTubes.reportMissing(placeOf(pop), cable, 'POP');
  }
  return lines;
}

function placeOf({ key, designation }: ImportPop) {
  return { key, label: designation };
}

function readUse(reading: Reading, row: Row<'EVSSpliceMap'>, positions: EvsPositions) {
  const objectKey = keyOf('Cables', row.text('CableId'));
  const stateCell = { row, column: 'ReserveStatus', objectKey } as const;
  const states = ['ACTIVE', 'RESERVE', 'UNASSIGNED'] as const;
  const state = reading.isFilled(row, 'ReserveStatus')
    ? readChoice(reading, stateCell, states, 'UNKNOWN_SPLICE_STATUS')
    : 'ACTIVE';
  const hasPosition = row.text('CassetteNumber') !== '' || row.text('PositionCode') !== '';
  const isUndecided = state === 'UNASSIGNED' && !hasPosition;
  // Reporting doesn't drop the row. An undecided row whose ReviewStatus is filled and needs no
  // review passes without an error and ends up as a reserve.
  if (needsReview(row) || (isUndecided && row.text('ReviewStatus') === '')) {
    const code = isUndecided ? 'SOURCE_UNASSIGNED_TUBE' : 'SOURCE_EVS_REVIEW_REQUIRED';
    const details = { use: state === 'ACTIVE' || hasPosition ? 'SPLICE' : 'RESERVE' };
    reading.report({ severity: 'ERROR', code, row, column: 'ReviewStatus', objectKey, details });
  }
  if (state === null) return null;
  // A position outweighs the status: with a cassette number, RESERVE becomes a splice with
  // isReserve true, and UNASSIGNED one with isReserve false.
  if (state === 'ACTIVE' || hasPosition) {
    const use = positions.take(row, objectKey);
    return use && { ...use, isReserve: state === 'RESERVE' };
  }
  const referenceEvsNumber = positions.readReference(row, objectKey);
  return { kind: 'RESERVE', referenceEvsNumber, isReserve: true } as const;
}
