import {
  CassetteNumber,
  type ImportEvsUnit,
  type ImportPop,
  PositionCode,
} from '../../src/core/contracts/importModel.ts';
import type { Reading, Row } from './Reading.ts';
import type { NetworkReading } from './readNetwork.ts';
import type { PopReading } from './readPop.ts';
import type { Tube } from './Tube.ts';

export interface EvsPosition {
  readonly unit: ImportEvsUnit;
  readonly cassetteNumber: CassetteNumber;
  readonly positionCode: PositionCode;
}

/** What a row of the sheet EVSSpliceMap does with a tube at the POP. */
export type EvsLine = {
  readonly key: string;
  readonly row: Row<'EVSSpliceMap'>;
  readonly pop: ImportPop;
  readonly tube: Tube;
  readonly isReserve: boolean;
} & (
  | { readonly kind: 'SPLICE'; readonly position: EvsPosition }
  | { readonly kind: 'RESERVE'; readonly referenceEvsNumber: number | null }
);

export function readEvsSpliceMap(
  reading: Reading,
  { pops }: PopReading,
  { cables, evsUnits }: NetworkReading,
): EvsLine[] {
  const popsByKey = new Map(pops.map((pop) => [pop.key, pop]));
  const cablesByKey = new Map(cables.map((cable) => [cable.key, cable]));
  const unitsByKey = new Map(evsUnits.map((unit) => [unit.key, unit]));
  return reading.rows('EVSSpliceMap').flatMap((row): EvsLine[] => {
    const cable = cablesByKey.get(`cable:${row.text('CableId')}`);
    const pop = cable && popsByKey.get(cable.endA.key);
    const number = Number(row.text('HkBd'));
    if (!(cable && pop && Number.isInteger(number) && number >= 1 && number <= cable.tubeCount)) return [];
    const isReserve = row.text('ReserveStatus').toUpperCase() === 'RESERVE';
    const line = { key: `evs-splice:${row.number}`, row, pop, tube: { cable, number }, isReserve };
    const unit = unitsByKey.get(`evs:${row.text('EvsId')}`);
    const cassette = CassetteNumber.safeParse(Number(row.text('CassetteNumber')));
    const code = PositionCode.safeParse(row.text('PositionCode').toUpperCase());
    if (unit && cassette.success && code.success) {
      const position = { unit, cassetteNumber: cassette.data, positionCode: code.data };
      return [{ ...line, kind: 'SPLICE', position }];
    }
    const referenceEvsNumber = Number(row.text('EvsNumber')) || null;
    return isReserve ? [{ ...line, kind: 'RESERVE', referenceEvsNumber }] : [];
  });
}
