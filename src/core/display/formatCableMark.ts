import { germanExtras, russianExtras } from '../../translations/extraTexts.ts';
import { translate } from '../../translations/translate.ts';
import { toSearchText } from './toSearchText.ts';

const SHORTEST_MARK = 4;

/**
 * "Kabel 7f39": what can be written on a sheath and still holds when the cable gets a name or a neighbour. It comes from the
 * cable's id alone, longer only where another one's begins alike.
 */
export function formatCableMark(id: string, otherIds: readonly string[] = [], t = translate): string {
  const [digits = '', ...others] = [id, ...otherIds].map(readDigits);
  let length = SHORTEST_MARK;
  while (length < digits.length && others.some((other) => other.startsWith(digits.slice(0, length))))
    length += 1;
  return t('reziz.cableMark', { mark: digits.slice(0, length) });
}

const words = [germanExtras, russianExtras].map(({ reziz }) =>
  toSearchText(reziz.cableMark.replace('{{mark}}', '')).trim(),
);
const wholeMark = new RegExp(`^(?:${words.join('|')})?\\s*([0-9a-f]{${SHORTEST_MARK},})$`);

/** Whether somebody looks for a cable by what is written on its sheath: "7f39" or "Kabel 7f39", in whatever language. */
export function isMarkOf(search: string, id: string): boolean {
  const digits = wholeMark.exec(toSearchText(search).trim())?.[1];
  return digits !== undefined && readDigits(id).startsWith(digits);
}

function readDigits(id: string): string {
  return id.replaceAll('-', '').toLowerCase();
}
