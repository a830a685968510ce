import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import { toPlainText } from '../../src/core/contracts/toPlainText.ts';

interface Identity {
  /** Without these, nobody can tell which object is meant. */
  readonly needed: readonly string[];
  /** Tells objects of one name apart, where it is known of both. */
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

/** Whether the values, with names in place of record ids, say which object is meant. */
export function isIdentified(kind: ImportEntryKind, fields: FieldValues): boolean {
  return identities[kind].needed.every((field) => plainName(fields[field]) !== '');
}

/** The same for every way in which an object's name is written. */
export function identityKey(kind: ImportEntryKind, fields: FieldValues): string {
  return [kind, ...identities[kind].needed.map((field) => plainName(fields[field]))].join(':');
}

/** Whether two descriptions of a kind mean one object, however its name is written. */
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

/** Finds what may be the same object, so that thousands needn't be compared with each other. */
export class ObjectIndex<Item> {
  readonly #byName = new Map<string, Item[]>();
  /** Every manhole can have its own "M1". */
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

/** "KVz 301", "KVZ-301" and "301" are one name. */
export function isSameName(a: unknown, b: unknown): boolean {
  return plainName(a) === plainName(b);
}

/** What is left of a name when it is compared. Each is compared to all others, and simplified only once. */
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

/** Digits that are apart stay so: "1-2" isn't "12". */
function simplify(name: string): string {
  const text = toPlainText(name)
    .toLocaleLowerCase('de')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
  const rest = text.replace(/^(kvz|schacht|muffe|pop|evs|kabel)(?!\p{L})/u, '');
  return (rest || text).trim().replace(/(?<!\p{N}) | (?!\p{N})/gu, '');
}
