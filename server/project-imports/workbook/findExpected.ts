import { PositionCode } from '../../../src/core/contracts/enumerations.ts';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import type { SheetRow, Sheets } from '../../records/sheets.ts';
import { spellFibers, writeFibersAt } from '../fibersAt.ts';
import { type Row, readRow, readRows } from '../Reading.ts';

/**
 * Returns the value that the rest of a row requires in a cell that contradicts it. Undefined if, judging by other
 * rows, the cell itself may be right.
 */
export function findExpected(
  { code, details }: ImportIssue,
  sheets: Sheets,
  source: SheetRow,
): string | undefined {
  const expected = details?.expected;
  if (typeof expected !== 'string') return undefined;
  const isOther = ({ number }: Pick<Row<'EVS'>, 'number'>) => number !== source.row;
  if (code === 'SPLICE_KVZ_MISMATCH') {
    const others = readRows(sheets, 'SpliceMap').filter(isOther);
    return isOtherKvz(readRow('SpliceMap', source), others, expected) ? expected : undefined;
  }
  if (code !== 'AMBIGUOUS_EVS_VALUE') return expected;
  const own = readRow('EVSSpliceMap', source);
  const others = readRows(sheets, 'EVSSpliceMap').filter(isOther);
  const isOpen =
    details?.field === 'FiberRange'
      ? canHaveFibers(own, others)
      : canHaveNumber(own, others, readRows(sheets, 'EVS'), expected);
  return isOpen ? undefined : expected;
}

/**
 * Whether the target cabinet is wrong, and not the cable. That is so if another splice onto this cable leads to the
 * expected cabinet, or one onto another cable to the given cabinet. A cable whose tube is spliced twice is
 * doubtful.
 */
function isOtherKvz(
  { text: own }: Row<'SpliceMap'>,
  others: readonly Row<'SpliceMap'>[],
  expected: string,
): boolean {
  const ofCable = others.filter(({ text }) => text('OutgoingCableId') === own('OutgoingCableId'));
  if (ofCable.some(({ text }) => text('OutgoingBd') === own('OutgoingBd'))) return false;
  return others.some(
    (other) => other.text('TargetKvzId') === (ofCable.includes(other) ? expected : own('TargetKvzId')),
  );
}

const positions = ([1, 2, 3] as const).flatMap((cassette) =>
  PositionCode.options.map((position) => {
    return { cassette: String(cassette), position, fibers: writeFibersAt(cassette, position) };
  }),
);

/**
 * Whether the fibres may be right and the position wrong: no other tube has the position to which these fibres
 * belong.
 */
function canHaveFibers(own: Row<'EVSSpliceMap'>, others: readonly Row<'EVSSpliceMap'>[]): boolean {
  const fibers = spellFibers(own.text('FiberRange'));
  const counted = positions.find((known) => known.fibers === fibers);
  const unitOf = ({ text }: Row<'EVSSpliceMap'>) => text('EvsId') || text('EvsNumber');
  const isThere = (other: Row<'EVSSpliceMap'>) =>
    counted !== undefined &&
    unitOf(other) === unitOf(own) &&
    liesAt(other, counted.cassette, counted.position) &&
    ['', fibers].includes(spellFibers(other.text('FiberRange')));
  return counted !== undefined && !others.some(isThere);
}

/**
 * Whether the number may be right and the EVS id wrong: no other row confirms the expected number for this EVS, or
 * the EVS with the given number has the position free.
 */
function canHaveNumber(
  own: Row<'EVSSpliceMap'>,
  others: readonly Row<'EVSSpliceMap'>[],
  units: readonly Row<'EVS'>[],
  expected: string,
): boolean {
  const number = own.text('EvsNumber');
  const isBorneOut = others.some(
    ({ text }) => text('EvsId') === own.text('EvsId') && text('EvsNumber') === expected,
  );
  const isThere = units.some(({ text }) => text('EvsNumber') === number);
  const isTaken = others.some(
    (other) =>
      other.text('EvsNumber') === number &&
      liesAt(other, own.text('CassetteNumber'), own.text('PositionCode').toUpperCase()),
  );
  return !isBorneOut || (isThere && !isTaken);
}

function liesAt({ text }: Row<'EVSSpliceMap'>, cassette: string, position: string): boolean {
  return text('CassetteNumber') === cassette && text('PositionCode').toUpperCase() === position;
}
