import { COLOR_CODES, type ColorCode } from '../../src/core/contracts/enumerations.ts';
import type { ImportCable } from '../../src/core/contracts/importModel.ts';
import { MICRODUCT_COLORS_DE } from '../../src/project-import/shared/microductColors.ts';
import type { Reading, Row } from './Reading.ts';
import { readCount, readMeasure } from './readCells.ts';

const sizePattern = /\b(\d{1,3})\s*[x×*]\s*(\d{1,3}(?:[.,]\d+)?)/i;

/** Reads the duct of a cable. Values that are missing in their own columns are taken from its text: "7x14 rot". */
export function readMicroduct(
  reading: Reading,
  row: Row<'Cables'>,
  objectKey: string,
): ImportCable['microduct'] {
  const spec = row.text('MicroductSpec');
  const told = readSpec(spec);
  const choose = <Value>(
    column: 'MicroductCount' | 'MicroductDiameterMm' | 'MicroductColor',
    own: Value | null,
    other: Value | null,
  ) => {
    if (own !== null && other !== null && own !== other) {
      const code = 'MICRODUCT_MISMATCH';
      reading.report({ severity: 'WARNING', code, row, column, objectKey, values: { spec } });
    }
    return row.text(column) === '' ? other : own;
  };
  const count = readCount(reading, { row, column: 'MicroductCount', objectKey }, 1);
  const diameter = readMeasure(reading, { row, column: 'MicroductDiameterMm', objectKey }, 'mm') || null;
  const duct = {
    ductCount: choose('MicroductCount', count, told.ductCount),
    diameterMm: choose('MicroductDiameterMm', diameter, told.diameterMm),
    color: choose('MicroductColor', readColor(reading, row, 'MicroductColor', objectKey), told.color),
  };
  const rawSpec = spec || writeDuct(duct);
  const isConduitOnly = rawSpec !== '' && row.text('MicroductColor') === '' && duct.color === null;
  if (isConduitOnly) {
    const code = 'CONDUIT_NO_MICRODUCT_COLOR';
    reading.report({ severity: 'WARNING', code, row, column: 'MicroductColor', objectKey });
  }
  return { rawSpec: rawSpec || '—', ...duct, isConduitOnly, linkedCableKey: objectKey };
}

type Duct = Pick<ImportCable['microduct'], 'ductCount' | 'diameterMm' | 'color'>;

function readSpec(spec: string): Duct {
  const [, count, diameter] = sizePattern.exec(spec) ?? [];
  const [color = null] = spec.split(/[^\p{L}]+/u).flatMap((word) => colorOf(word) ?? []);
  return { ductCount: toNumber(count), diameterMm: toNumber(diameter), color };
}

/** Writes a duct as on a plan: "7x14 rot". */
function writeDuct({ ductCount, diameterMm, color }: Duct): string {
  return [[ductCount, diameterMm].filter(Boolean).join('x'), nameColor(color)].filter(Boolean).join(' ');
}

/** Returns the text of a duct, followed by its size and colour if the text lacks any of them. */
export function describeDuct({ rawSpec, ...duct }: Duct & { readonly rawSpec: string }): string {
  const own = writeDuct(duct);
  const isTold = own === rawSpec || own === writeDuct(readSpec(rawSpec));
  return isTold ? rawSpec : `${rawSpec}, ${own}`;
}

/** Updates size and colour in the text of a duct, and keeps the rest. */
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

/** Returns the German name of a colour, or an empty string. */
export function nameColor(code: ColorCode | null): string {
  return (code && MICRODUCT_COLORS_DE[COLOR_CODES.indexOf(code)]) ?? '';
}

/** Parses a number with a decimal comma or point. Null for zero or no number. */
function toNumber(text: string | undefined): number | null {
  return Number(text?.replace(',', '.') ?? 0) || null;
}

function colorOf(name: string): ColorCode | null {
  const index = MICRODUCT_COLORS_DE.findIndex((known) => spell(known) === spell(name));
  return COLOR_CODES[index] ?? null;
}

/** Unifies the spelling of "Grün" and "gruen". */
function spell(name: string): string {
  return name.toLowerCase().replace('ü', 'ue').replace('ß', 'ss');
}
