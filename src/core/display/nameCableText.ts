import { translate } from '../../translations/translate.ts';
import { type KnownCable, readCableName } from './cableTwins.ts';
import { cleanLabel } from './cleanLabel.ts';
import { nameMentionedCableBesideEnds } from './nameMentionedCable.ts';
import { UUID_PATTERN } from './uuidPattern.ts';

const lineAtStart = new RegExp(`^${UUID_PATTERN}`);

/**
 * A text of the server that begins with a cable and goes on, such as "VK 1 · KVz 3", with what people call that cable: in
 * place of a name it holds the random line under which the cable was laid. `cableId` is the cable's, where it is told.
 */
export function nameCableText(
  text: string,
  cables: readonly KnownCable[],
  cableId?: string | null,
  t = translate,
): string {
  // A splice's text tells also of the cable that it leads on into.
  const [first = '', ...others] = text.split(' → ');
  const start = lineAtStart.exec(first)?.[0] ?? readNameAtStart(first, cables, cableId);
  // Anything else without a name of its own, such as a manhole, has another sign of the server in its place.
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

/** A name can have the separator in it. */
function readNameAtStart(text: string, cables: readonly KnownCable[], cableId?: string | null): string {
  const cable = cables.find(({ id }) => id === cableId);
  const name = cable ? readCableName(cable) : '';
  return name !== '' && text.startsWith(name) ? name : (text.split(' · ')[0] ?? '');
}
