// Differences are calculated in whole millionths, since floating-point numbers are inexact: 120.3 - 20.1 is
// 100.19999999999999.
const PLACES = 6;
const UNIT = 10n ** BigInt(PLACES);

/** A stored reading: a number, or decimal text with a point. */
export type Reading = number | string | null | undefined;

/** The numbers that a field accepts. Without `places`, any number of decimals. */
export interface DecimalLimits {
  readonly min: number;
  readonly max: number;
  readonly places?: number;
  /**
   * For lengths and for the markers printed on cables: accepts separated thousands, which users only type there.
   */
  readonly inMetres?: boolean;
  /** For coordinates, which may be copied from elsewhere: also accepts "+52.5", ".5" and "5e1". */
  readonly inDegrees?: boolean;
}

/** Null if nothing was typed; 'invalid' if the text can't be read or the number is outside the limits. */
export type TypedNumber = number | null | 'invalid';

/** Reads a typed number with a comma or a point. A text that could mean two numbers is invalid, not guessed. */
export function readDecimal(typed: string, limits: DecimalLimits): TypedNumber {
  if (typed.trim() === '') return null;
  const [value = 'invalid', other] = listMeanings(typed, limits);
  return other === undefined ? value : 'invalid';
}

const DEGREES = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;
const GROUPED = /^[1-9]\d{0,2}((\.\d{3})+|(\s\d{3})+)(,\d+)?$/;

/**
 * Returns the numbers within the limits that a typed text can mean: usually one, but two for metres such as
 * "1.234". Numbers of up to 15 digits are exact.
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

/** Returns the typed text, or the nearest allowed number if it is outside the limits. */
export function clampDecimal(typed: string, limits: DecimalLimits, locale: string): string {
  const value = readDecimal(typed, { ...limits, min: -Infinity, max: Infinity });
  if (typeof value !== 'number') return typed;
  const nearest = Math.min(limits.max, Math.max(limits.min, value));
  return nearest === value ? typed : formatReading(nearest, locale);
}

/**
 * Returns the exact length between two markers as decimal text with a point; null if a marker is missing or
 * malformed.
 */
export function markerDifference(a: Reading, b: Reading): string | null {
  const [left, right] = [toMillionths(a), toMillionths(b)];
  if (left === null || right === null) return null;
  return toText(left > right ? left - right : right - left);
}

/**
 * Formats a stored number with the locale's decimal mark, so that `readDecimal` can read it back. Doesn't separate
 * thousands, like the markers printed on cables: a German "1.234" could be read back as a little more than 1.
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
