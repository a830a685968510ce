/*
 * Prepares the import of a document and later tells whether its basis still holds. Entries become
 * items first, then the cable continuities of the recognition run are added, and new items that
 * match exactly one existing object are linked to it. The stored import keeps a signature of its
 * source, which `isStale` computes again and compares.
 */
import { createHash } from 'node:crypto';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type { Change } from '../Change.ts';
import { logAtDocument } from '../changes/changeDocument.ts';
import { requireResult } from '../documents/analysisProgress.ts';
import { Refusal } from '../Refusal.ts';
import type {
  AnalysisRecord,
  ApplicationItemRecord,
  ApplicationRecord,
  DocumentRecord,
  EntryRecord,
} from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { matchesIn } from './findMatches.ts';
import { referredIn } from './findReferred.ts';
import { itemMaker } from './makeItem.ts';
import { readContinuities } from './readContinuities.ts';
import { readEntries } from './readEntries.ts';

const MOST_ITEMS = 10_000;

/** Creates an import with all entries of a document's import draft, except for rejected ones. */
export function prepareApplication(
  project: ProjectRecord,
  document: DocumentRecord,
  analysis: AnalysisRecord,
  change: Change,
): ApplicationRecord {
  // The import is stored only after the last check, so a refusal leaves none behind.
  if (!document.isCurrent) throw new Refusal(409, 'IMPORT_SOURCE_STALE');
  requireResult(analysis);
  const entries = entriesOf(project, document).filter(({ status }) => status !== 'REJECTED');
  const makeItem = itemMaker(project, change);
  const items = readEntries(project, entries, makeItem);
  // Continuities refer to cables by name, so they need the finished items to search in. They have
  // no entry, hence the null.
  items.push(...readContinuities(project, analysis, items).map((read) => makeItem(null, read)));
  if (items.length === 0) throw new Refusal(409, 'IMPORT_NO_CANDIDATES');
  // Counted after reading, since one splice entry can yield many items: one for tubes 3–6 counts
  // as four.
  if (items.length > MOST_ITEMS) throw new Refusal(409, 'IMPORT_PROJECT_LIMIT');
  linkExisting(project, items);
  const application: ApplicationRecord = {
    id: change.newId(),
    documentId: document.id,
    analysisId: analysis.id,
    createdAt: change.at,
    actorId: change.userId,
    documentName: { title: document.title, label: document.documentVersion },
    version: 0,
    status: 'DRAFT',
    appliedAt: null,
    counts: {},
    attempts: [],
    sourceSignature: signSource(project, document),
    items,
  };
  project.importApplications.set(application.id, application);
  logAtDocument(project, change, 'IMPORT_APPLICATION_PREPARED', document);
  return application;
}

/** Whether the document, its recognition results or its draft have changed since the import was prepared. */
export function isStale(project: ProjectRecord, application: ApplicationRecord): boolean {
  const document = project.documents.get(application.documentId);
  // An applied import never counts as stale, whatever happens to its document afterwards.
  if (application.status === 'APPLIED') return false;
  return document === undefined || signSource(project, document) !== application.sourceSignature;
}

/** Leaves out the versions of entries, since a comparison increments them without changing what is imported. */
function signSource(project: ProjectRecord, document: DocumentRecord): string {
  const { id, isCurrent, withdrawnAt } = document;
  // Every published run of the document counts, not just the one that was imported, so publishing
  // another one makes an unapplied import stale.
  const analyses = [...project.analyses.values()].filter(
    ({ documentId, publishedAt }) => documentId === id && publishedAt !== null,
  );
  const source = [
    [isCurrent, withdrawnAt],
    entriesOf(project, document).map((entry) => {
      // Rejected entries are part of the source too, so rejecting or restoring one changes the
      // signature.
      const { objectType, fields, status, proposedAction, existingObjectId, regionIds } = entry;
      return [entry.id, objectType, fields, status, proposedAction, existingObjectId, regionIds];
    }),
    analyses.map(({ id: analysisId, topology }) => [
      analysisId,
      topology.map(({ key, status, decision }) => [key, status, decision?.fields]),
    ]),
  ];
  return createHash('sha256').update(canonicalJson(source)).digest('hex');
}

function entriesOf({ importEntries }: ProjectRecord, { id }: DocumentRecord): EntryRecord[] {
  return [...importEntries.values()].filter(({ documentId }) => documentId === id);
}

/** Links items to existing objects of the same name. The reviewer can change that. */
function linkExisting(project: ProjectRecord, items: readonly ApplicationItemRecord[]): void {
  const findMatches = matchesIn(project, referredIn(project, items));
  for (const item of items) {
    // Actions that an entry brought along, such as UPDATE_DRAFT or SKIP, stay as they are.
    if (item.action !== 'CREATE') continue;
    // With two or more objects of the same name the choice would be arbitrary, so the item keeps
    // the action CREATE.
    const [match, ...others] = findMatches(item.objectType, item.fields).filter(({ isSame }) => isSame);
    if (match === undefined || others.length > 0) continue;
    item.action = 'LINK_EXISTING';
    item.targetId = match.existing.id;
  }
}
