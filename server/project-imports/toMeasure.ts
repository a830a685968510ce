export type MeasureUnit = 'm' | 'mm';

const plain = /^\d+([.,]\d+)?$/;
const grouped = /^\d{1,3}((\s\d{3})+([.,]\d+)?|(\.\d{3})+,\d+|(,\d{3})+\.\d+)$/;

/**
 * Parses a measure: "95,5", "95.5", "1 420" or "1.420,5", with or without its unit. Null for anything else, and for
 * texts that can mean two numbers.
 */
export function toMeasure(text: string, unit?: MeasureUnit): number | null {
  const number = withoutUnit(text, unit);
  if (findMeanings(number) || !(plain.test(number) || grouped.test(number))) return null;
  const [, whole = '', fraction = '0'] = /^(.*?)(?:[.,](\d+))?$/.exec(number) ?? [];
  return Number(`${whole.replace(/\D/g, '')}.${fraction}`);
}

/**
 * Returns both meanings of a text such as "1.420" or "1,420". Depending on the language, point and comma either
 * separate thousands or decimals. Null for any other text.
 */
export function findMeanings(
  text: string,
  unit?: MeasureUnit,
): { readonly whole: string; readonly decimal: string } | null {
  const [, start, end] = /^([1-9]\d{0,2})[.,](\d{3})$/.exec(withoutUnit(text, unit)) ?? [];
  if (start === undefined || end === undefined) return null;
  return { whole: `${start}${end}`, decimal: `${start},${end.replace(/0+$/, '') || '0'}` };
}

function withoutUnit(text: string, unit: MeasureUnit | undefined): string {
  return unit && text.endsWith(unit) ? text.slice(0, -unit.length).trimEnd() : text;
}
