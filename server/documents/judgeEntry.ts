import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import type { ImportEntry, RecognitionCategory } from '../../src/core/contracts/importEntries.ts';
import type { EntryRecord } from '../records/documents.ts';
import { identityKey, isSameName, isSameObject } from './isSameObject.ts';
import { readRun, USUAL_FIBRES_PER_TUBE } from './readObjects.ts';

type Judged = Pick<EntryRecord, 'objectType' | 'fields'>;
type Judgement = Omit<NonNullable<ImportEntry['recognitionMeta']>, 'priorDifference'>;

/** How sure an entry is, seen beside all others of its draft. */
export function judgeEntry(entry: Judged, draft: readonly Judged[]): Judgement {
  const { objectType, fields } = entry;
  const twins = draft.filter((other) => other !== entry && isTwin(entry, other));
  const conflicts = new Set(twins.flatMap((twin) => findConflict(objectType, fields, twin.fields) ?? []));
  const found: readonly (readonly [RecognitionCategory, readonly string[]])[] = [
    ['CONFLICT', [...conflicts]],
    ['UNRECOGNIZED', findInvalid(entry)],
    ['REVIEW', [...findOpen(entry, draft), ...(twins.length > 0 ? ['POSSIBLE_DUPLICATE'] : [])]],
  ];
  const reasons = found.flatMap(([, codes]) => codes);
  return {
    category: found.find(([, codes]) => codes.length > 0)?.[0] ?? 'EXACT',
    reasons: reasons.length > 0 ? reasons : ['EXPLICIT_TEXT'],
    duplicateKeys: twins.length > 0 ? [identityKey(objectType, fields)] : [],
  };
}

function isTwin(entry: Judged, other: Judged): boolean {
  return other.objectType === entry.objectType && isSameObject(entry.objectType, entry.fields, other.fields);
}

/** What two descriptions of one object contradict each other in. */
export function findConflict(kind: ImportEntryKind, a: FieldValues, b: FieldValues): string | undefined {
  const differs = (field: string) =>
    a[field] !== undefined && b[field] !== undefined && !isSameName(a[field], b[field]);
  if (kind === 'CableConnection' && differs('rezizCount')) return 'REZIZ_COUNT_CONFLICT';
  if (kind === 'Evs' && differs('popDesignation')) return 'EVS_POP_CONFLICT';
  return ['address', 'lineIdentifier', 'ductCount', 'diameter'].some(differs)
    ? 'SOURCE_FIELDS_CONFLICT'
    : undefined;
}

function findInvalid({ objectType, fields }: Judged): string[] {
  const isWhole =
    Number(fields.rezizCount) % USUAL_FIBRES_PER_TUBE === 0 || fields.fibersPerTube !== undefined;
  return objectType === 'CableConnection' && !isWhole ? ['REZIZ_COUNT_INVALID'] : [];
}

/** What it leaves to the reviewer. */
function findOpen({ objectType, fields }: Judged, draft: readonly Judged[]): string[] {
  const isTold = (kinds: readonly ImportEntryKind[], name: unknown) =>
    draft.some(
      (other) =>
        kinds.includes(other.objectType) && isSameName(other.fields.designation ?? other.fields.number, name),
    );
  switch (objectType) {
    case 'Muffe':
      return fields.schachtId || isTold(['Schacht'], fields.schachtNumber) ? [] : ['SCHACHT_UNRESOLVED'];
    case 'Evs':
      return fields.popId || isTold(['Pop'], fields.popDesignation) ? [] : ['POP_UNRESOLVED'];
    case 'CableConnection': {
      const ends = readRun(fields);
      const isRunTold =
        (fields.endAId && fields.endBId) ||
        (ends.length > 0 && ends.every((name) => isTold(['Muffe', 'Pop', 'Kvz'], name)));
      // Nothing tells how many fibres lie in each tube.
      return [...(isRunTold ? [] : ['PHYSICAL_ENDPOINTS_UNVERIFIED']), 'REZIZ_LAYOUT_UNVERIFIED'];
    }
    default:
      return [];
  }
}
