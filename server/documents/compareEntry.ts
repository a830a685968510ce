import { z } from 'zod';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { EntryComparison } from '../../src/core/contracts/importEntries.ts';
import { found } from '../Refusal.ts';
import type { EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { objectReference } from '../views/objectReference.ts';
import { isSameName, isSameObject } from './isSameObject.ts';
import { type KnownObject, listKnown, nameReferences } from './knownObjects.ts';

type Comparison = Omit<EntryComparison['comparison'], 'token'>;
type Candidate = Comparison['candidates'][number];

/** What in the project an entry may mean, and where the two differ. */
export function compareEntry(project: ProjectRecord, entry: EntryRecord): Comparison {
  const proposed = nameReferences(project, entry.fields);
  const candidates = listKnown(project, entry.objectType)
    .filter(
      ({ id, fields }) => id === entry.existingObjectId || isSameObject(entry.objectType, fields, proposed),
    )
    .map((known) => describeCandidate(project, entry, known, proposed));
  return {
    manualReviewRequired: candidates.length > 0 && entry.existingObjectId === null,
    manualDeviation: candidates.some(deviatesFromCorrection),
    candidates,
  };
}

export function deviatesFromCorrection({ manualCorrection, differences }: Candidate): boolean {
  return manualCorrection && differences.length > 0;
}

function describeCandidate(
  project: ProjectRecord,
  { documentId, objectType: kind }: EntryRecord,
  { id, fields }: KnownObject,
  proposed: KnownObject['fields'],
): Candidate {
  const sources = [...project.regions.values()].filter(
    (region) => region.origin?.objectId === id && region.documentId !== documentId,
  );
  const manualCorrection = project.sourceCorrections.has(id);
  return {
    ...{ id, manualCorrection, label: objectReference(project, { kind, objectId: id }).label },
    correction: manualCorrection ? { reason: findReason(project, id) } : null,
    sourceDocuments: sources.map((region) => {
      const { title, documentVersion, ...document } = found(project.documents.get(region.documentId));
      const { id: regionId, pageNumber } = region;
      return { id: regionId, pageNumber, document: { id: document.id, title, documentVersion } };
    }),
    differences: Object.entries(proposed)
      .filter(([field, value]) => field in fields && !isSameValue(fields[field], value))
      .map(([field, value]) => ({ field, current: fields[field] ?? null, proposed: value })),
  };
}

function isSameValue(current: unknown, proposed: unknown): boolean {
  if (typeof current === 'string' && typeof proposed === 'string') return isSameName(current, proposed);
  return canonicalJson(current ?? null) === canonicalJson(proposed ?? null);
}

const Correction = z.object({ sourceCorrection: z.literal(true), reason: z.string() });

/** Why an object was corrected last. */
function findReason({ activity }: ProjectRecord, objectId: string): string {
  const told = activity.findLast(
    (entry) => entry.objectId === objectId && Correction.safeParse(entry.changes).success,
  );
  return Correction.safeParse(told?.changes).data?.reason ?? '';
}
