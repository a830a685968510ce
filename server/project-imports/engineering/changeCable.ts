import type { ActionOf } from '../../../src/core/contracts/engineeringActions.ts';
import type { ImportCable } from '../../../src/core/contracts/importModel.ts';
import { found } from '../../Refusal.ts';
import type { Sentence } from '../../records/writeSentence.ts';
import { keepExact } from '../exactMeasure.ts';
import type { Row } from '../Reading.ts';
import { nameColor, respellMicroduct } from '../readMicroduct.ts';
import { toMeasure } from '../toMeasure.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import { changeRoute } from './changeRoute.ts';

type Action = ActionOf<'UPDATE_CABLE_TOPOLOGY'>;

/** Corrects the ends of a cable, and the properties of the cable and its duct. */
export function changeCable(bench: Workbench, action: Action): Sentence {
  const row = bench.record('Cables', action.cableId);
  const cable = found(bench.model.cables.find(({ lineage }) => lineage.rowNumber === row.number));
  changeMakeUp(bench, row, cable, action);
  changeRoute(bench, row, cable, action);
  return { code: 'CABLE_CHANGED', values: { cable: row.text('Designation') } };
}

/**
 * Values that the user hasn't changed in the editor keep their spelling, both in their own cells and in the duct's
 * text.
 */
function changeMakeUp(bench: Workbench, row: Row<'Cables'>, cable: ImportCable, action: Action): void {
  const { ductCount, diameterMm, color } = cable.microduct;
  const count = String(action.microductCount).trim();
  const diameter = writeMeasure(action.microductDiameterMm);
  const length = writeMeasure(action.designLengthMeters);
  const isDuctOther =
    isOther(count, ductCount) || isOther(diameter, diameterMm) || action.microductColor !== nameColor(color);
  bench.set(row, {
    ...(isDuctOther && {
      MicroductSpec: respellMicroduct(row.text('MicroductSpec'), count, diameter, action.microductColor),
      MicroductCount: count,
      MicroductDiameterMm: keepExact('MicroductDiameterMm', diameter),
      MicroductColor: action.microductColor,
    }),
    ...(action.cableColor !== nameColor(cable.cableColor) && { CableColor: action.cableColor }),
    ...(isOther(length, toMeasure(row.text('DesignLengthMeters'), 'm')) && {
      DesignLengthMeters: keepExact('DesignLengthMeters', length),
    }),
    Note: action.note,
  });
}

/** Uses a decimal comma, as users type it. */
function writeMeasure(sent: string | number): string {
  return typeof sent === 'number' ? String(sent).replace('.', ',') : sent.trim();
}

/**
 * Whether the user has changed a value. Unreadable input counts as a change, and is reported when the cable is read
 * again.
 */
function isOther(sent: string, shown: number | null): boolean {
  return sent === '' ? shown !== null : Number(sent.replace(',', '.')) !== shown;
}
