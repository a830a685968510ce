/*
 * Rates the entries read from a document by checking their own values and comparing them with the
 * rest of the draft. surveyDraft goes first, over the whole draft, and collects distinct
 * descriptions and names. judgeEntry then takes one entry with that survey, gathers codes from the
 * find functions and derives a category, reasons and duplicate keys. A survey holds derived data,
 * so it has to be made again when entries change.
 */
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import type { ImportEntry, RecognitionCategory } from '../../src/core/contracts/importEntries.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import type { EntryRecord } from '../records/documents.ts';
import { identityKey, isSameName, isSameObject, ObjectIndex, plainName } from './isSameObject.ts';
import { isAddress, isName, readRun, USUAL_FIBRES_PER_TUBE } from './readObjects.ts';

/**
 * Judging needs only the kind and the fields, so a complete record isn't required.
 */
type Judged = Pick<EntryRecord, 'objectType' | 'fields'>;
type Judgement = Omit<NonNullable<ImportEntry['recognitionMeta']>, 'priorDifference'>;

/** The entries of a draft, indexed for fast comparisons. */
interface DraftSurvey {
  /** Entries with identical content are listed once. */
  readonly descriptions: ObjectIndex<Description>;
  /**
   * Holds keys made by nameKey, so lookups must build their keys with it too.
   */
  readonly names: ReadonlySet<string>;
}

/**
 * `content` lets an entry recognize its own description among similar ones, and `isRepeated` tells
 * whether another entry has the same content.
 */
interface Description extends Judged {
  readonly content: string;
  readonly isRepeated: boolean;
}

/** Limits the comparisons per entry. No object is described in more ways than this. */
const MOST_DESCRIPTIONS = 20;

export function surveyDraft(draft: readonly Judged[]): DraftSurvey {
  const descriptions = new ObjectIndex<Description>();
  // Of three entries, two of them identical, this makes two descriptions, one with `isRepeated`
  // set.
  for (const [content, [first, ...others]] of groupBy(draft, contentOf)) {
    if (first) descriptions.add({ ...first, content, isRepeated: others.length > 0 }, first);
  }
  return {
    descriptions,
    names: new Set(
      draft.map(({ objectType, fields }) => nameKey(objectType, fields.designation ?? fields.number)),
    ),
  };
}

function contentOf({ objectType, fields }: Judged): string {
  return canonicalJson([objectType, fields]);
}

/**
 * The kind is part of the key, so a Pop and a Muffe of the same name don't stand in for each
 * other.
 */
function nameKey(kind: ImportEntryKind, name: unknown): string {
  return `${kind}:${plainName(name)}`;
}

/** Rates how reliable an entry is, compared with all other entries of its draft. */
export function judgeEntry(entry: Judged, draft: DraftSurvey): Judgement {
  const { objectType, fields } = entry;
  const content = contentOf(entry);
  // The survey also contains the entry itself. Its own description is dropped unless it is
  // repeated, since otherwise every entry could be its own duplicate. The limit applies before
  // this filter, so the own description can take up one of the places.
  const twins = draft.descriptions
    .findSimilar(entry)
    .slice(0, MOST_DESCRIPTIONS)
    .filter((other) => other.content !== content || other.isRepeated)
    .filter((other) => isSameObject(objectType, fields, other.fields));
  const conflicts = new Set(twins.flatMap((twin) => findConflict(objectType, fields, twin.fields) ?? []));
  // The order is the ranking: the first group with a code sets the category, while the reasons
  // collect the codes of all groups. A cable with a differing count is a CONFLICT, and its reasons
  // still include REZIZ_LAYOUT_UNVERIFIED.
  const found: readonly (readonly [RecognitionCategory, readonly string[]])[] = [
    ['CONFLICT', [...conflicts]],
    ['UNRECOGNIZED', findInvalid(entry)],
    [
      'REVIEW',
      [...findMisread(entry), ...findOpen(entry, draft), ...(twins.length > 0 ? ['POSSIBLE_DUPLICATE'] : [])],
    ],
  ];
  const reasons = found.flatMap(([, codes]) => codes);
  return {
    category: found.find(([, codes]) => codes.length > 0)?.[0] ?? 'EXACT',
    reasons: reasons.length > 0 ? reasons : ['EXPLICIT_TEXT'],
    duplicateKeys: twins.length > 0 ? [identityKey(objectType, fields)] : [],
  };
}

/** Returns the code of the contradiction between two descriptions of an object, if any. */
export function findConflict(kind: ImportEntryKind, a: FieldValues, b: FieldValues): string | undefined {
  // A field that only one description has is no contradiction.
  const differs = (field: string) =>
    a[field] !== undefined && b[field] !== undefined && !isSameName(a[field], b[field]);
  // Only one code is returned, so the checks for a particular kind come before the general ones.
  if (kind === 'CableConnection' && differs('rezizCount')) return 'REZIZ_COUNT_CONFLICT';
  if (kind === 'Evs' && differs('popDesignation')) return 'EVS_POP_CONFLICT';
  return ['address', 'lineIdentifier', 'ductCount', 'diameter'].some(differs)
    ? 'SOURCE_FIELDS_CONFLICT'
    : undefined;
}

function findInvalid({ objectType, fields }: Judged): string[] {
  // A missing count becomes NaN, which fails the comparison, so it is whole only if
  // `fibersPerTube` is given.
  const isWhole =
    Number(fields.rezizCount) % USUAL_FIBRES_PER_TUBE === 0 || fields.fibersPerTube !== undefined;
  return objectType === 'CableConnection' && !isWhole ? ['REZIZ_COUNT_INVALID'] : [];
}

/** Documents can contain a remark in place of the address, or after the name. */
function findMisread({ fields: { designation, number, address } }: Judged): string[] {
  const isPlain = isName(designation ?? number) && (!address || isAddress(address));
  return isPlain ? [] : ['FIELD_VALUE_INVALID'];
}

/** Codes of everything that the reviewer has to check. */
function findOpen({ objectType, fields }: Judged, { names }: DraftSurvey): string[] {
  // Looks only at names in the draft. Objects of the project count through the ids in the entry's
  // fields.
  const isTold = (kinds: readonly ImportEntryKind[], name: unknown) =>
    kinds.some((kind) => names.has(nameKey(kind, name)));
  switch (objectType) {
    case 'Muffe':
      return fields.schachtId || isTold(['Schacht'], fields.schachtNumber) ? [] : ['SCHACHT_UNRESOLVED'];
    case 'Evs':
      return fields.popId || isTold(['Pop'], fields.popDesignation) ? [] : ['POP_UNRESOLVED'];
    case 'CableConnection': {
      // The length is checked below because `every` is true for an empty list, which would make a
      // cable without readable ends look resolved.
      const ends = readRun(fields);
      const isRunTold =
        (fields.endAId && fields.endBId) ||
        (ends.length > 0 && ends.every((name) => isTold(['Muffe', 'Pop', 'Kvz'], name)));
      // Always reported, since documents don't say how many fibres are in each tube.
      return [...(isRunTold ? [] : ['PHYSICAL_ENDPOINTS_UNVERIFIED']), 'REZIZ_LAYOUT_UNVERIFIED'];
    }
    default:
      return [];
  }
}
