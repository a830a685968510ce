/*
 * Finds the project's objects that an imported entry may mean and shows where the proposed values
 * differ from the current ones. Both exported comparisons pass the entry's fields through
 * nameReferences first, then select objects with isMeant and compare them with listDifferences.
 * compareEntry describes each match in full for one entry, while deviationsIn prepares a test for
 * many entries that only answers yes or no.
 */
import { z } from 'zod';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ImportEntryKind } from '../../src/core/contracts/enumerations.ts';
import type { EntryComparison } from '../../src/core/contracts/importEntries.ts';
import { found } from '../Refusal.ts';
import type { EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { objectReference } from '../views/objectReference.ts';
import { isSameName, isSameObject } from './isSameObject.ts';
import { type KnownObject, listKnown, nameReferences } from './knownObjects.ts';

/**
 * The token is left out, so callers have to add it to get a complete comparison.
 */
type Comparison = Omit<EntryComparison['comparison'], 'token'>;
type Candidate = Comparison['candidates'][number];

/** Lists the objects of the project that an entry may mean, with the differences. */
export function compareEntry(project: ProjectRecord, entry: EntryRecord): Comparison {
  const proposed = nameReferences(project, entry.fields);
  const candidates = listKnown(project, entry.objectType)
    .filter((known) => isMeant(entry, known, proposed))
    .map((known) => describeCandidate(project, entry, known, proposed));
  // Review is required while the entry has candidates but isn't linked to an object. Without
  // candidates there is nothing to choose from.
  return {
    manualReviewRequired: candidates.length > 0 && entry.existingObjectId === null,
    manualDeviation: candidates.some(deviatesFromCorrection),
    candidates,
  };
}

/** Returns a function that tells whether an entry differs from values that a user has corrected by hand. */
export function deviationsIn(project: ProjectRecord): (entry: EntryRecord) => boolean {
  // Known objects are listed once per kind and kept as long as the returned function. Get a new
  // function after the project changes, or it goes on using the old lists.
  const corrected = new Map<ImportEntryKind, KnownObject[]>();
  const listCorrected = (kind: ImportEntryKind) => {
    const listed =
      corrected.get(kind) ?? listKnown(project, kind).filter(({ id }) => project.sourceCorrections.has(id));
    corrected.set(kind, listed);
    return listed;
  };
  return (entry) => {
    const known = listCorrected(entry.objectType);
    // Without corrected objects of this kind, no entry can deviate, so the references needn't be
    // named.
    if (known.length === 0) return false;
    const proposed = nameReferences(project, entry.fields);
    return known.some((one) => isMeant(entry, one, proposed) && listDifferences(one, proposed).length > 0);
  };
}

function isMeant(
  { existingObjectId, objectType }: EntryRecord,
  { id, fields }: KnownObject,
  proposed: FieldValues,
): boolean {
  // An existing link counts even if the names differ, so a linked object stays a candidate after
  // it was renamed.
  return id === existingObjectId || isSameObject(objectType, fields, proposed);
}

export function deviatesFromCorrection({ manualCorrection, differences }: Candidate): boolean {
  return manualCorrection && differences.length > 0;
}

function describeCandidate(
  project: ProjectRecord,
  { documentId, objectType: kind }: EntryRecord,
  known: KnownObject,
  proposed: FieldValues,
): Candidate {
  const { id } = known;
  // The entry's own document is left out: the sources show where else the object was found.
  const sources = [...project.regions.values()].filter(
    (region) => region.origin?.objectId === id && region.documentId !== documentId,
  );
  const manualCorrection = project.sourceCorrections.has(id);
  return {
    ...{ id, manualCorrection, label: objectReference(project, { kind, objectId: id }).label },
    correction: manualCorrection ? { reason: findReason(project, id) } : null,
    sourceDocuments: sources.map((region) => {
      const { title, documentVersion, ...document } = found(project.documents.get(region.documentId));
      // The id of a source is that of the region. The document has its own id inside `document`.
      const { id: regionId, pageNumber } = region;
      return { id: regionId, pageNumber, document: { id: document.id, title, documentVersion } };
    }),
    differences: listDifferences(known, proposed),
  };
}

function listDifferences({ fields }: KnownObject, proposed: FieldValues): Candidate['differences'] {
  // Fields that the object doesn't have aren't differences. For a current number "301", a proposed
  // number "KVz 301" with an address gives an empty list if the object has no address field: the
  // numbers are the same name, and the address is skipped.
  return Object.entries(proposed)
    .filter(([field, value]) => field in fields && !isSameValue(fields[field], value))
    .map(([field, value]) => ({ field, current: fields[field] ?? null, proposed: value }));
}

function isSameValue(current: unknown, proposed: unknown): boolean {
  // Two strings are compared as names, so another spelling isn't a difference. For other values,
  // null and undefined count as equal.
  if (typeof current === 'string' && typeof proposed === 'string') return isSameName(current, proposed);
  return canonicalJson(current ?? null) === canonicalJson(proposed ?? null);
}

const Correction = z.object({ sourceCorrection: z.literal(true), reason: z.string() });

/** The reason given for the latest correction of an object. */
function findReason({ activity }: ProjectRecord, objectId: string): string {
  // Other changes of the same object don't fit the schema and are passed over. The last match is
  // the latest only while activity is kept in order of time.
  const told = activity.findLast(
    (entry) => entry.objectId === objectId && Correction.safeParse(entry.changes).success,
  );
  return Correction.safeParse(told?.changes).data?.reason ?? '';
}
