import { translate } from '../../translations/translate.ts';
import { cleanLabel } from './cleanLabel.ts';
import { UUID_PATTERN } from './uuidPattern.ts';

const SHORTEST_MARK = 4;
const leadingId = new RegExp(`^${UUID_PATTERN}`);
/** Also of the cable that a splice leads on into. */
const lineIds = new RegExp(`(^|→ )(${UUID_PATTERN})`, 'g');

/**
 * "Kabel 7f39": what can be written on a sheath that says nothing else. It comes from an id that the cable keeps, longer only
 * where another one's begins alike.
 */
export function markCable(id: string, otherIds: readonly string[] = [], t = translate): string {
  const [digits = '', ...others] = [id, ...otherIds].map((one) => one.replaceAll('-', '').toLowerCase());
  let length = SHORTEST_MARK;
  while (length < digits.length && others.some((other) => other.startsWith(digits.slice(0, length))))
    length += 1;
  return t('reziz.cableMark', { mark: digits.slice(0, length) });
}

/** The random line under which a cable without a name was laid; the server's texts begin with it in place of a name. */
export function readLineId(text: string | null | undefined): string | undefined {
  return leadingId.exec(text ?? '')?.[0];
}

/** What a cable is called where only a text of the server tells of it: by its mark where that holds no name. */
export function nameCableText(text: string | null | undefined, t = translate): string {
  const marked = text?.replace(lineIds, (_, before: string, id: string) => before + markCable(id, [], t));
  return cleanLabel(marked, t('reziz.physicalCable'));
}
