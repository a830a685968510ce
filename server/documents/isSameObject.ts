import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import { toPlainText } from '../../src/core/contracts/toPlainText.ts';

interface Identity {
  /** Fields that are required to identify an object. */
  readonly needed: readonly string[];
  /** Fields that distinguish objects of the same name, if both descriptions have them. */
  readonly narrowing?: readonly string[];
}

const identities: Readonly<Record<ImportEntryKind, Identity>> = {
  Kvz: { needed: ['number'] },
  Schacht: { needed: ['number'] },
  Muffe: { needed: ['designation'], narrowing: ['schachtNumber'] },
  Pop: { needed: ['designation'] },
  Evs: { needed: ['number'] },
  CableConnection: { needed: ['cableDesignation'] },
  MicroductBundle: { needed: ['designation'] },
  Microduct: { needed: ['bundleDesignation', 'number'] },
  SpliceAssignment: {
    needed: ['cableDesignation', 'tubeNumber'],
    narrowing: ['ownerDesignation', 'targetCableDesignation', 'targetTubeNumber'],
  },
};

/** Whether the values identify an object. References must be names, not record ids. */
export function isIdentified(kind: ImportEntryKind, fields: FieldValues): boolean {
  return identities[kind].needed.every((field) => plainName(fields[field]) !== '');
}

/** Returns the same key for all spellings of an object's name. */
export function identityKey(kind: ImportEntryKind, fields: FieldValues): string {
  return [kind, ...identities[kind].needed.map((field) => plainName(fields[field]))].join(':');
}

/** Whether two descriptions of a kind mean the same object, regardless of how its name is spelled. */
export function isSameObject(kind: ImportEntryKind, a: FieldValues, b: FieldValues): boolean {
  const { needed, narrowing = [] } = identities[kind];
  for (const field of needed) {
    if (!isSameName(a[field], b[field]) || plainName(a[field]) === '') return false;
  }
  for (const field of narrowing) {
    const isOpen = plainName(a[field]) === '' || plainName(b[field]) === '';
    if (!isOpen && !isSameName(a[field], b[field])) return false;
  }
  return true;
}

interface Described {
  readonly objectType: ImportEntryKind;
  readonly fields: FieldValues;
}

/** Finds items that may describe the same object, to avoid comparing each item with thousands of others. */
export class ObjectIndex<Item> {
  readonly #byName = new Map<string, Item[]>();
  /** Needed since closures in different manholes often have the same name, e.g. "M1". */
  readonly #byPlace = new Map<string, Item[]>();

  add(item: Item, described: Described): void {
    const [name, place] = keysOf(described);
    for (const [index, key] of [[this.#byName, name] as const, [this.#byPlace, name + place] as const]) {
      const known = index.get(key);
      if (known) known.push(item);
      else index.set(key, [item]);
    }
  }

  findSimilar(described: Described): readonly Item[] {
    const [name, place] = keysOf(described);
    const byName = this.#byName.get(name) ?? [];
    if (place === '') return byName;
    const [there, anywhere] = [this.#byPlace.get(name + place) ?? [], this.#byPlace.get(name) ?? []];
    return anywhere.length === 0 ? there : [...there, ...anywhere];
  }
}

function keysOf({ objectType, fields }: Described): readonly [name: string, place: string] {
  const [placeField = ''] = identities[objectType].narrowing ?? [];
  const place = plainName(fields[placeField]);
  return [identityKey(objectType, fields), place && ` ${place}`];
}

/** Whether two names are the same, like "KVz 301", "KVZ-301" and "301". */
export function isSameName(a: unknown, b: unknown): boolean {
  return plainName(a) === plainName(b);
}

/** Normalizes a name for comparison. Results are cached, since each name is compared with all others. */
export function plainName(value: unknown): string {
  const name = String(value ?? '');
  const known = plainNames.get(name);
  if (known !== undefined) return known;
  if (plainNames.size >= MOST_PLAIN_NAMES) plainNames.clear();
  const plain = simplify(name);
  plainNames.set(name, plain);
  return plain;
}

const plainNames = new Map<string, string>();
const MOST_PLAIN_NAMES = 20_000;

/** Separated digits stay separated: "1-2" isn't "12". */
function simplify(name: string): string {
  const text = toPlainText(name)
    .toLocaleLowerCase('de')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
  const rest = text.replace(/^(kvz|schacht|muffe|pop|evs|kabel)(?!\p{L})/u, '');
  return (rest || text).trim().replace(/(?<!\p{N}) | (?!\p{N})/gu, '');
}
