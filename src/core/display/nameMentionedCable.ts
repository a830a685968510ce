import { translate } from '../../translations/translate.ts';
import { type KnownCable, nameMark, readCableName } from './cableTwins.ts';
import { formatCableMark } from './formatCableMark.ts';
import { groupBy } from './groupBy.ts';
import { nameCable } from './nameCable.ts';

/** A reference to a cable in another record: by the cable's id, by its line identifier, or only by its name. */
export interface MentionedCable {
  readonly id?: string | null | undefined;
  readonly cableDesignation?: string | null | undefined;
  readonly lineIdentifier?: string | null | undefined;
  /** The cable's name, or its line identifier if it has none. */
  readonly label?: string | null | undefined;
}

/**
 * Returns the display name of the cable that a record refers to. The name only gets a mark if the reference fits
 * exactly one of the known `cables`.
 */
export function nameMentionedCable(mention: MentionedCable, cables: readonly KnownCable[]): string {
  const cable = findMentionedCable(mention, cables);
  return cable ? nameCable(cable, cables) : nameMentionedCableBesideEnds(mention, cables);
}

/** Like `nameMentionedCable`, but for texts that already show which points the cable connects. */
export function nameMentionedCableBesideEnds(
  mention: MentionedCable,
  cables: readonly KnownCable[],
  t = translate,
): string {
  const cable = findMentionedCable(mention, cables);
  if (cable) return [readCableName(cable), nameMark(cable, cables, t)].filter(Boolean).join(' · ');
  return (
    readCableName(mention) || (mention.id ? formatCableMark(mention.id, [], t) : t('reziz.physicalCable'))
  );
}

/**
 * Whether a record is about a cable that has been replaced since. Such a record contains the id of the new cable, but
 * its label still begins with the old cable's name.
 */
export function isAboutReplacedCable(
  { id, label }: Required<Pick<MentionedCable, 'id' | 'label'>>,
  cables: readonly KnownCable[],
): boolean {
  const cable = id && label ? indexCables(cables).byId.get(id) : undefined;
  if (!cable) return false;
  const name = cable.cableDesignation || cable.label || cable.lineIdentifier;
  return !`${label} · `.startsWith(`${name} · `);
}

function findMentionedCable(mention: MentionedCable, cables: readonly KnownCable[]): KnownCable | undefined {
  const { byId, byLine, byName } = indexCables(cables);
  const { id, lineIdentifier, label } = mention;
  const name = readCableName(mention);
  const line = lineIdentifier || (name === '' && label);
  // The line of a replaced cable now belongs to the new cable, so it only counts without an id.
  const known = id ? byId.get(id) : line && byLine.get(line);
  if (known || id || name === '') return known || undefined;
  const [only, ...others] = byName.get(name) ?? [];
  return others.length === 0 ? only : undefined;
}

interface CableIndex {
  readonly byId: ReadonlyMap<string, KnownCable>;
  readonly byLine: ReadonlyMap<string, KnownCable>;
  readonly byName: ReadonlyMap<string, readonly KnownCable[]>;
}

/** Cached per list, since a report mentions hundreds of cables. */
const knownIndexes = new WeakMap<readonly KnownCable[], CableIndex>();

function indexCables(cables: readonly KnownCable[]): CableIndex {
  const known = knownIndexes.get(cables);
  if (known) return known;
  const index = {
    byId: new Map(cables.map((cable) => [cable.id, cable])),
    // A package contains the line identifier only if the cable has no name.
    byLine: new Map(
      cables.map((cable) => [
        cable.lineIdentifier || (readCableName(cable) ? '' : (cable.label ?? '')),
        cable,
      ]),
    ),
    byName: groupBy(cables, readCableName),
  };
  knownIndexes.set(cables, index);
  return index;
}
