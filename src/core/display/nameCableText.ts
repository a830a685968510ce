import { translate } from '../../translations/translate.ts';
import { type KnownCable, readCableName } from './cableTwins.ts';
import { cleanLabel } from './cleanLabel.ts';
import { nameMentionedCableBesideEnds } from './nameMentionedCable.ts';
import { UUID_PATTERN } from './uuidPattern.ts';

const lineAtStart = new RegExp(`^${UUID_PATTERN}`);

/**
 * Replaces the cable at the start of a server text, such as "VK 1 · KVz 3", by its display name. If the cable has
 * no name, the text contains its random line identifier instead. `cableId` is the cable's id, if known.
 */
export function nameCableText(
  text: string,
  cables: readonly KnownCable[],
  cableId?: string | null,
  t = translate,
): string {
  // The text of a splice contains a second cable, to which the splice leads.
  const [first = '', ...others] = text.split(' → ');
  const start = lineAtStart.exec(first)?.[0] ?? readNameAtStart(first, cables, cableId);
  // An internal id at the start belongs to another object without a name, such as a manhole.
  const isCable = lineAtStart.test(start) || cleanLabel(start, '') !== '';
  const parts = [
    isCable
      ? nameMentionedCableBesideEnds({ id: cableId, label: start }, cables, t) + first.slice(start.length)
      : first,
    ...others.map((part) =>
      part.replace(lineAtStart, (line) => nameMentionedCableBesideEnds({ label: line }, cables, t)),
    ),
  ];
  return cleanLabel(parts.join(' → '), t('reziz.physicalCable'));
}

/** Not simply the text before the first " · ", since a cable's name may contain that, too. */
function readNameAtStart(text: string, cables: readonly KnownCable[], cableId?: string | null): string {
  const cable = cables.find(({ id }) => id === cableId);
  const name = cable ? readCableName(cable) : '';
  return name !== '' && text.startsWith(name) ? name : (text.split(' · ')[0] ?? '');
}
