// Readings are counted in whole millionths: as floating point, 120.3 - 20.1 is 100.19999999999999.
const PLACES = 6;
const UNIT = 10n ** BigInt(PLACES);

/** A reading as it is stored: a number, or its decimal text with a point. */
export type Reading = number | string | null | undefined;

/** What a number field takes. Without `places` any number of decimals. */
export interface DecimalLimits {
  readonly min: number;
  readonly max: number;
  readonly places?: number;
  /** For lengths and what is printed on a cable: only there people set thousands apart. */
  readonly inMetres?: boolean;
  /** For a position, which may come from elsewhere: also "+52.5", ".5" and "5e1". */
  readonly inDegrees?: boolean;
}

/** Null where nothing was typed. What can't be read or lies outside the limits never counts as nothing. */
export type TypedNumber = number | null | 'invalid';

/** Reads what somebody typed, with a comma or a point. Nothing is guessed where it can mean two numbers. */
export function readDecimal(typed: string, limits: DecimalLimits): TypedNumber {
  if (typed.trim() === '') return null;
  const [value = 'invalid', other] = listMeanings(typed, limits);
  return other === undefined ? value : 'invalid';
}

const DEGREES = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;
const GROUPED = /^[1-9]\d{0,2}((\.\d{3})+|(\s\d{3})+)(,\d+)?$/;

/**
 * The numbers within the limits that a typed text can mean: mostly one, and two for metres such as "1.234". Up to 15 digits
 * a number holds exactly.
 */
export function listMeanings(
  typed: string,
  { min, max, places = Infinity, inMetres, inDegrees }: DecimalLimits,
): readonly number[] {
  const text = typed.trim();
  const ungrouped = inMetres && GROUPED.test(text) ? [text.replaceAll(/[.\s]/g, '')] : [];
  return [...ungrouped, text]
    .map((each) => each.replace(',', '.'))
    .filter((each) => {
      if (inDegrees) return DEGREES.test(each);
      const [isNumber, decimals = ''] = /^-?\d+(?:\.(\d+))?$/.exec(each) ?? [];
      return isNumber !== undefined && decimals.length <= places;
    })
    .map(Number)
    .filter((value) => value >= min && value <= max);
}

/** What somebody typed, or the nearest number where it lies beyond the limits. */
export function clampDecimal(typed: string, limits: DecimalLimits, locale: string): string {
  const value = readDecimal(typed, { ...limits, min: -Infinity, max: Infinity });
  if (typeof value !== 'number') return typed;
  const nearest = Math.min(limits.max, Math.max(limits.min, value));
  return nearest === value ? typed : formatReading(nearest, locale);
}

/** The length between two markers, exactly, as decimal text with a point. None while one is missing. */
export function markerDifference(a: Reading, b: Reading): string | null {
  const [left, right] = [toMillionths(a), toMillionths(b)];
  if (left === null || right === null) return null;
  return toText(left > right ? left - right : right - left);
}

/**
 * A stored number for people, with the locale's decimal mark; `readDecimal` reads it back. Thousands stay together, as
 * they are printed on the cable: a German "1.234" would be read back as little more than 1.
 */
export function formatReading(reading: Reading, locale: string): string {
  const text = String(reading ?? '');
  const [, whole, decimals] = /^(-?\d+)\.(\d*?)0*$/.exec(text) ?? [];
  if (whole === undefined) return text;
  return decimals ? `${whole}${decimalMark(locale)}${decimals}` : whole;
}

function toMillionths(reading: Reading): bigint | null {
  const [, whole, decimals = ''] = /^(\d+)(?:\.(\d{1,6}))?$/.exec(String(reading ?? '')) ?? [];
  return whole === undefined ? null : BigInt(whole) * UNIT + BigInt(decimals.padEnd(PLACES, '0'));
}

function toText(millionths: bigint): string {
  const decimals = (millionths % UNIT).toString().padStart(PLACES, '0').replace(/0+$/, '');
  return `${millionths / UNIT}${decimals && `.${decimals}`}`;
}

function decimalMark(locale: string): string {
  const parts = new Intl.NumberFormat(locale).formatToParts(0.5);
  return parts.find((part) => part.type === 'decimal')?.value ?? '.';
}
