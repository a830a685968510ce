/*
 * Collects the cells for splicing a tube onto a position of an EVS; it only reads the workbench,
 * and the caller gets the cells back.
 */
import type { EvsAssignment } from '../../../src/core/contracts/engineeringActions.ts';
import { writeFibersAt } from '../fibersAt.ts';
import type { Row } from '../Reading.ts';
import type { Workbench } from '../workbook/Workbench.ts';

/** Returns the cells that splice a tube onto a position of an EVS. */
export function placeOnEvs(
  bench: Workbench,
  { evsNumber, cassetteNumber, positionCode, reserveStatus }: Omit<EvsAssignment, 'hkBd'>,
) {
  // Compares as numbers, so a cell with "04" still matches EVS 4. Without a match, EvsId becomes
  // null.
  const isMeant = (row: Row<'EVS'>) => Number(row.text('EvsNumber')) === evsNumber;
  return {
    EvsId: bench.rows('EVS').find(isMeant)?.text('EvsId') ?? null,
    EvsNumber: evsNumber,
    CassetteNumber: cassetteNumber,
    PositionCode: positionCode,
    FiberRange: writeFibersAt(cassetteNumber, positionCode),
    ReserveStatus: reserveStatus,
    ReviewStatus: 'CONFIRMED',
  };
}
