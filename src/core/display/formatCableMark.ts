import { germanExtras, russianExtras } from '../../translations/extraTexts.ts';
import { translate } from '../../translations/translate.ts';
import { toSearchText } from './toSearchText.ts';

const SHORTEST_MARK = 4;

/**
 * Returns a cable's mark, such as "Kabel 7f39". It depends only on the cable's id, so that crews can write it on
 * the sheath: it stays valid if the cable gets a name or a twin. It is longer only if another id begins alike.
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

/** Whether the search text is the mark on the cable's sheath: "7f39" or "Kabel 7f39", in any language. */
export function isMarkOf(search: string, id: string): boolean {
  const digits = wholeMark.exec(toSearchText(search).trim())?.[1];
  return digits !== undefined && readDigits(id).startsWith(digits);
}

function readDigits(id: string): string {
  return id.replaceAll('-', '').toLowerCase();
}
