/*
 * Rates import entries against a survey of their document's draft and stores the result in each
 * entry's `recognition`. Deviations from manual corrections and pieced labels are added as doubts,
 * which can turn an exact match into one to review. The entry's status then follows the judgement
 * while it is still open.
 */
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import { deviationsIn } from '../documents/compareEntry.ts';
import { judgeEntry, surveyDraft } from '../documents/judgeEntry.ts';
import type { DocumentRecord, EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Reassesses how certain the given entries are, in comparison with all other entries of the document's draft. */
export function judgeDraft(
  project: ProjectRecord,
  { id }: DocumentRecord,
  entries: readonly EntryRecord[],
): void {
  // Rejected entries are left out, so they don't influence how the others are judged.
  const draft = surveyDraft(
    [...project.importEntries.values()].filter(
      ({ documentId, status }) => documentId === id && status !== 'REJECTED',
    ),
  );
  const deviates = deviationsIn(project);
  for (const entry of entries) {
    const judgement = judgeEntry(entry, draft);
    const previousFields = findDeviations(entry);
    const isPieced = entry.regionIds.some((id) => project.regions.get(id)?.note === 'SAME_ENCLOSING_BLOCK');
    const doubts = [
      ...(deviates(entry) ? ['MANUAL_CORRECTION_DEVIATION'] : []),
      ...(isPieced ? ['SAME_ENCLOSING_BLOCK'] : []),
    ];
    // Only EXACT is lowered: it becomes REVIEW, and the doubts replace its reasons. A CONFLICT
    // keeps its category and lists the doubts before its own reasons.
    const isDoubted = judgement.category === 'EXACT' && doubts.length > 0;
    entry.recognition = {
      ...judgement,
      ...(isDoubted && { category: 'REVIEW' }),
      reasons: isDoubted ? doubts : [...doubts, ...judgement.reasons],
      ...(previousFields && { priorDifference: { previousFields } }),
    };
    // Entries with another status, such as REJECTED, keep it.
    const isOpen = entry.status === 'NEW' || entry.status === 'CONFLICT';
    if (isOpen) entry.status = judgement.category === 'CONFLICT' ? 'CONFLICT' : 'NEW';
  }
}

/** Returns the document's values for the fields that a user has changed, or undefined if there are none. */
function findDeviations({ fields, foundFields }: EntryRecord): FieldValues | undefined {
  // A field missing from the entry counts as null, so it doesn't differ from a found null. Fields
  // that exist only in the entry aren't compared.
  const differing = Object.entries(foundFields ?? {}).filter(
    ([field, value]) => canonicalJson(value) !== canonicalJson(fields[field] ?? null),
  );
  return differing.length > 0 ? Object.fromEntries(differing) : undefined;
}
