// Readings are counted in whole millionths: as floating point, 120.3 - 20.1 is 100.19999999999999.
const PLACES = 6;
const UNIT = 10n ** BigInt(PLACES);
const LARGEST_READING = 1_000_000_000n * UNIT;

/** A reading as it is stored: a number, or its decimal text with a point. */
export type Reading = number | string | null | undefined;

/**
 * Reads what somebody typed, with a comma or a point, as decimal text with a point. None when it is empty, no number,
 * out of range (0 to 1,000,000,000) or finer than six places.
 */
export function parseReading(typed: string): string | null {
  const millionths = toMillionths(typed.trim().replace(',', '.'));
  return millionths === null || millionths > LARGEST_READING ? null : toText(millionths);
}

/** The length between two markers, exactly, as decimal text with a point. None while one is missing. */
export function markerDifference(a: Reading, b: Reading): string | null {
  const [left, right] = [toMillionths(a), toMillionths(b)];
  if (left === null || right === null) return null;
  return toText(left > right ? left - right : right - left);
}

/**
 * A reading for people, with the locale's decimal mark. Thousands stay together, as they are printed on the cable:
 * a German "1.234" would be read back as little more than 1.
 */
export function formatReading(reading: Reading, locale: string): string {
  const millionths = toMillionths(reading);
  if (millionths === null) return '';
  return toText(millionths).replace('.', decimalMark(locale));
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
