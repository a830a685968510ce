import type { EvsAssignment } from '../../../src/core/contracts/engineeringActions.ts';
import type { CassetteNumber, PositionCode } from '../../../src/core/contracts/importModel.ts';
import type { Row } from '../Reading.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { fibersAt } from './describeEvs.ts';

/** The cells that splice a tube onto a position of an EVS. */
export function placeOnEvs(
  bench: Workbench,
  { evsNumber, cassetteNumber, positionCode, reserveStatus }: Omit<EvsAssignment, 'hkBd'>,
) {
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

export function writeFibersAt(cassetteNumber: CassetteNumber, positionCode: PositionCode): string {
  const { rezizStart, rezizEnd } = fibersAt(cassetteNumber, positionCode);
  return `${rezizStart}–${rezizEnd}`;
}
