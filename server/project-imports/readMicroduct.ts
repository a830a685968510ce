import { COLOR_CODES, type ColorCode } from '../../src/core/contracts/enumerations.ts';
import type { ImportCable } from '../../src/core/contracts/importModel.ts';
import { MICRODUCT_COLORS_DE } from '../../src/project-import/shared/microductColors.ts';
import type { Reading, Row } from './Reading.ts';
import { readCount, readMeasure } from './readCells.ts';

const sizePattern = /\b(\d{1,3})\s*[x×*]\s*(\d{1,3}(?:[.,]\d+)?)/i;

/** The duct that a cable runs in. What its own columns leave out is read from its text: "7x14 rot". */
export function readMicroduct(
  reading: Reading,
  row: Row<'Cables'>,
  objectKey: string,
): ImportCable['microduct'] {
  const spec = row.text('MicroductSpec');
  const [, count, diameter] = sizePattern.exec(spec) ?? [];
  const ductCount = readCount(reading, { row, column: 'MicroductCount', objectKey }, 1) ?? toNumber(count);
  const ownDiameter = readMeasure(reading, { row, column: 'MicroductDiameterMm', objectKey }, 'mm');
  const diameterMm = ownDiameter || toNumber(diameter);
  const named = row.text('MicroductColor');
  const color = named
    ? readColor(reading, row, 'MicroductColor', objectKey)
    : (spec.split(/[^\p{L}]+/u).flatMap((word) => colorOf(word) ?? [])[0] ?? null);
  const rawSpec = spec || [ductCount, diameterMm].filter(Boolean).join('x');
  const isConduitOnly = rawSpec !== '' && named === '' && color === null;
  if (isConduitOnly) {
    const code = 'CONDUIT_NO_MICRODUCT_COLOR';
    reading.report({ severity: 'WARNING', code, row, column: 'MicroductColor', objectKey });
  }
  return { rawSpec: rawSpec || '—', ductCount, diameterMm, color, isConduitOnly, linkedCableKey: objectKey };
}

/** The text of a duct whose size or colour has changed; whatever else it says stays. */
export function respellMicroduct(spec: string, count: string, diameter: string, color: string): string {
  return spec
    .replace(sizePattern, count && diameter && `${count}x${diameter}`)
    .replace(/\p{L}+/gu, (word) => (colorOf(word) === null ? word : color))
    .replace(/\s+/g, ' ')
    .trim();
}

export function readColor(
  reading: Reading,
  row: Row<'Cables'>,
  column: 'CableColor' | 'MicroductColor',
  objectKey: string,
): ColorCode | null {
  const color = colorOf(row.text(column));
  if (color === null && row.text(column) !== '') {
    const code = column === 'CableColor' ? 'UNKNOWN_CABLE_COLOR' : 'UNKNOWN_MICRODUCT_COLOR';
    const values = { choices: MICRODUCT_COLORS_DE.join(', ') };
    reading.report({ severity: 'ERROR', code, row, column, objectKey, values });
  }
  return color;
}

/** Colours go by their German names; empty for none. */
export function nameColor(code: ColorCode | null): string {
  return (code && MICRODUCT_COLORS_DE[COLOR_CODES.indexOf(code)]) ?? '';
}

/** The number that a text writes, with a comma or a point; null for none and for zero. */
function toNumber(text: string | undefined): number | null {
  return Number(text?.replace(',', '.') ?? 0) || null;
}

function colorOf(name: string): ColorCode | null {
  const index = MICRODUCT_COLORS_DE.findIndex((known) => spell(known) === spell(name));
  return COLOR_CODES[index] ?? null;
}

/** One spelling for "Grün" and "gruen". */
function spell(name: string): string {
  return name.toLowerCase().replace('ü', 'ue').replace('ß', 'ss');
}
