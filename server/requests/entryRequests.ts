/*
 * Answers the requests that list, create, read, change, compare and review the entries of a
 * document's import draft. A draft has no record of its own here: it's an id on its document, so a
 * draft id is resolved by searching the documents, and an entry belongs to the draft through its
 * documentId. The handlers look up the records, hand them to the change functions, and build the
 * answer with entryView only after the change has been made.
 */
import { VersionInput } from '../../src/core/contracts/fields.ts';
import {
  type EntryComparison,
  EntryReviewInput,
  type ImportDraftAnswer,
  ImportEntryInput,
  ImportEntryUpdateInput,
} from '../../src/core/contracts/importEntries.ts';
import { reviewEntry, startComparison, typeEntry, updateEntry } from '../changes/changeEntry.ts';
import { compareEntry } from '../documents/compareEntry.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import type { DocumentRecord, EntryRecord } from '../records/documents.ts';
import { entryView } from '../views/entryView.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { pageOfViews } from '../views/takePage.ts';
import { documentOf } from './documentRequests.ts';

const adminOnly = { adminOnly: true, maxBytes: 64 * 1024 } as const;

/** The import draft of a document: the objects that were read in it and aren't part of the project yet. */
export const entryRequests = [
  projectRequest('GET /documents/:documentId/import-draft', adminOnly, (call) => draftView(documentOf(call))),

  projectRequest('POST /documents/:documentId/import-draft', adminOnly, (call) => {
    const document = documentOf(call);
    // Assigns an id only if the document has none, so a repeated POST answers with the same draft,
    // and call.change() isn't even called then.
    document.draftId ??= call.change().newId();
    return draftView(document);
  }),

  projectRequest('GET /import-drafts/:draftId/entries', adminOnly, (call) => {
    const { project, query } = call;
    const { id } = draftedDocument(call);
    const entries = [...project.importEntries.values()].filter(
      (entry) => entry.documentId === id && isWanted(query, entry),
    );
    return pageOfViews(query, entries, (entry) => entryView(project, entry));
  }),

  projectRequest('POST /import-drafts/:draftId/entries', adminOnly, (call) => {
    const { project, read, change } = call;
    return entryView(project, typeEntry(project, draftedDocument(call), change(), read(ImportEntryInput)));
  }),

  projectRequest('GET /import-drafts/:draftId/entries/:entryId', adminOnly, (call) =>
    entryView(call.project, entryOf(call)),
  ),

  projectRequest('PATCH /import-drafts/:draftId/entries/:entryId', adminOnly, (call) => {
    const { project, read, change } = call;
    const entry = entryOf(call);
    updateEntry(project, entry, change(), read(ImportEntryUpdateInput));
    return entryView(project, entry);
  }),

  projectRequest(
    'POST /import-drafts/:draftId/entries/:entryId/compare',
    adminOnly,
    (call): EntryComparison => {
      const { project, read, change } = call;
      const entry = entryOf(call);
      // Must run before the answer is built, so that entryView and compareEntry see the entry as
      // startComparison left it.
      const token = startComparison(entry, change(), read(VersionInput).version);
      return { entry: entryView(project, entry), comparison: { token, ...compareEntry(project, entry) } };
    },
  ),

  projectRequest('POST /import-drafts/:draftId/entries/:entryId/review', adminOnly, (call) => {
    const { project, read, change } = call;
    const entry = entryOf(call);
    reviewEntry(project, entry, change(), read(EntryReviewInput));
    return entryView(project, entry);
  }),
];

/** Whether an entry matches the filters of the query. */
export function isWanted(query: URLSearchParams, { status, objectType, fields }: EntryRecord): boolean {
  // A missing parameter (null) and an empty one both mean that the filter is off; any other value
  // must be equal to the entry's.
  const isChosen = (name: string, value: string) => [null, '', value].includes(query.get(name));
  // Fields whose names end in "Id" are kept out of the searched text, so that a search can't hit
  // an internal id. In the join below, null and undefined values become empty text.
  const told = Object.entries(fields).filter(([field]) => !field.endsWith('Id'));
  return (
    isChosen('status', status) &&
    isChosen('objectType', objectType) &&
    matchesSearch(query, told.map(([, value]) => value).join(' '))
  );
}

function draftView({ draftId }: DocumentRecord): ReturnType<typeof ImportDraftAnswer.parse> {
  return { revision: draftId === null ? null : { id: draftId } };
}

function draftedDocument({ project, param }: ProjectCall): DocumentRecord {
  // Documents without a draft have a null draftId, which no path parameter equals.
  return found([...project.documents.values()].find(({ draftId }) => draftId === param('draftId')));
}

function entryOf(call: ProjectCall): EntryRecord {
  const entry = call.project.importEntries.get(call.param('entryId'));
  // Covers two cases at once: an unknown entry id, where the left side is undefined, and an entry
  // that belongs to another document than the draft in the path.
  if (entry?.documentId !== draftedDocument(call).id) throw new Refusal(404, 'NOT_FOUND');
  return entry;
}
