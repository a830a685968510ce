/*
 * Starts, publishes, cancels and reviews the recognition runs of a document, and edits what they
 * propose. A run is a record in project.analyses, and whether it is still active is worked out
 * from the run and a given time, so no step here marks its end. Once a run is over, publishEnded
 * hands it to publishAnalysis; until then the record holds empty result lists. Edges and entries
 * can be corrected after that, and each correction names the version it was based on.
 */
import { createHash } from 'node:crypto';
import type {
  AnalysisInput,
  EntryMergeInput,
  ProposedEdgeInput,
} from '../../src/core/contracts/recognition.ts';
import type { Change } from '../Change.ts';
import { analysisProgress, isActive, requireResult } from '../documents/analysisProgress.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { AnalysisRecord, DocumentRecord, EntryRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { stableId } from '../views/stableId.ts';
import { logAtDocument } from './changeDocument.ts';
import { judgeDraft } from './judgeDraft.ts';
import { publishAnalysis } from './publishAnalysis.ts';

export const USUAL_ANALYSIS_TIME = 5000;

/**
 * Adds a new run after three checks, so a refusal leaves the project as it was. The result lists
 * start empty and the duration is stored in the run itself.
 */
export function startAnalysis(
  { files }: Pick<Store, 'files'>,
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  { version, ocr }: AnalysisInput,
  duration = USUAL_ANALYSIS_TIME,
): AnalysisRecord {
  // Called for its check alone: the document's version stays the same, since starting a run
  // doesn't change the document.
  nextVersion(document.version, version);
  const isRunning = [...project.analyses.values()].some(
    (run) => run.documentId === document.id && isActive(run, Date.parse(change.at)),
  );
  if (isRunning) throw new Refusal(409, 'RECOGNITION_ALREADY_RUNNING');
  const bytes = files.read(project.id, document.id);
  // The stored file must still have the hash taken at upload. Otherwise the run would describe
  // other bytes than the record does. A file that can't be read gets the same refusal.
  if (bytes === undefined || createHash('sha256').update(bytes).digest('hex') !== document.sha256) {
    throw new Refusal(409, 'PDF_HASH_MISMATCH');
  }
  const run: AnalysisRecord = {
    id: change.newId(),
    documentId: document.id,
    createdAt: change.at,
    startedById: change.userId,
    ...{ ocr, duration },
    version: 0,
    cancelRequestedAt: null,
    isReviewed: false,
    errorCode: null,
    publishedAt: null,
    ...{ entryIds: [], evidence: [], edges: [], topology: [], warnings: [] },
  };
  project.analyses.set(run.id, run);
  logAtDocument(project, change, 'DOCUMENT_ANALYSIS_STARTED', document);
  return run;
}

/**
 * Publishes the analyses that have ended since the last request. All new ids are derived from the id of the
 * analysis, so that publishing again after a crash creates the same ones.
 */
export function publishEnded(store: Store, project: ProjectRecord): void {
  for (const run of project.analyses.values()) {
    // A run is published at most once, and one that failed or was cancelled never is.
    if (run.publishedAt !== null || run.errorCode !== null || run.cancelRequestedAt !== null) continue;
    if (isActive(run, store.tick())) continue;
    // The counter restarts at 0 for each run, so an id depends only on the run and on its place in
    // the sequence. Drawing ids in another order would break the match after a repeated
    // publication.
    let count = 0;
    const newId = () => stableId(run.id, count++);
    // Nobody triggers the publication, so it is attributed to the user who started the run.
    publishAnalysis(project, run, { userId: run.startedById, at: store.now(), newId });
  }
}

export function cancelAnalysis(run: AnalysisRecord, change: Change): void {
  if (!isActive(run, Date.parse(change.at))) throw new Refusal(409, 'RECOGNITION_NOT_RUNNING');
  // A repeated request keeps the time of the first and leaves the version alone.
  if (run.cancelRequestedAt !== null) return;
  run.cancelRequestedAt = change.at;
  run.version += 1;
}

export function completeAnalysis(
  project: ProjectRecord,
  run: AnalysisRecord,
  change: Change,
  version: number,
): void {
  if (analysisProgress(run, 0, Date.parse(change.at)).state !== 'REVIEW_REQUIRED') {
    throw new Refusal(409, 'RECOGNITION_NOT_READY');
  }
  run.version = nextVersion(run.version, version);
  run.isReviewed = true;
  const document = found(project.documents.get(run.documentId));
  logAtDocument(project, change, 'DOCUMENT_ANALYSIS_REVIEWED', document);
}

/**
 * Writes the reviewer's decision to a proposed edge. The new version is worked out first but
 * stored last, so a refused review leaves the edge untouched.
 */
export function updateEdge(
  project: ProjectRecord,
  run: AnalysisRecord,
  edgeId: string,
  change: Change,
  { version, sourceEntryId, targetEntryId, status, reason }: ProposedEdgeInput,
): AnalysisRecord['edges'][number] {
  const edge = found(requireResult(run).edges.find(({ id }) => id === edgeId));
  const next = nextVersion(edge.version, version);
  if (run.topology.some(({ id }) => id === edgeId)) throw new Refusal(409, 'USE_TOPOLOGY_REVIEW');
  // An end may be null, but an id must belong to an entry of this same run.
  for (const id of [sourceEntryId, targetEntryId]) if (id !== null) entryOfRun(project, run, id);
  Object.assign(edge, { sourceEntryId, targetEntryId, status, version: next });
  const document = found(project.documents.get(run.documentId));
  const changes = { status, reason };
  logAtDocument(project, change, 'PROPOSED_EDGE_REVIEWED', document, { changes });
  return edge;
}

/** Merges two entries. The first keeps its own fields, and takes over the regions and connections of the second. */
export function mergeEntries(
  project: ProjectRecord,
  run: AnalysisRecord,
  change: Change,
  { primaryId, primaryVersion, secondaryId, secondaryVersion, reason }: EntryMergeInput,
): EntryRecord {
  const primary = entryOfRun(project, requireResult(run), primaryId);
  const secondary = entryOfRun(project, run, secondaryId);
  if (primary === secondary || primary.objectType !== secondary.objectType) {
    throw new Refusal(400, 'VALIDATION_ERROR');
  }
  // Both versions are checked before the first write. The secondary's new version isn't kept,
  // because that entry is about to be deleted.
  nextVersion(secondary.version, secondaryVersion);
  primary.version = nextVersion(primary.version, primaryVersion);
  primary.comparisonToken = null;
  primary.regionIds.push(...secondary.regionIds);
  for (const id of secondary.regionIds) found(project.regions.get(id)).entryId = primary.id;
  project.importEntries.delete(secondary.id);
  // Other runs can refer to the same entry, so the deleted id is replaced in every analysis of the
  // project.
  for (const other of project.analyses.values()) replaceEntry(other, secondary.id, primary.id);
  const document = found(project.documents.get(run.documentId));
  const keys = secondary.recognition?.duplicateKeys ?? [];
  // Entries that share a duplicate key with the deleted one were judged while it existed, so they
  // are judged again. The Set keeps the primary from being passed twice if it is among them.
  const twins = [...project.importEntries.values()].filter(
    ({ documentId, recognition }) =>
      documentId === document.id && recognition?.duplicateKeys.some((key) => keys.includes(key)),
  );
  judgeDraft(project, document, [...new Set([primary, ...twins])]);
  const changes = { reason, merged: secondary.fields };
  const part = { kind: 'ImportEntry', id: primary.id } as const;
  logAtDocument(project, change, 'IMPORT_ENTRIES_MERGED', document, { part, changes });
  return primary;
}

function replaceEntry(run: AnalysisRecord, formerId: string, id: string): void {
  const next = (entryId: string | null) => (entryId === formerId ? id : entryId);
  // The Set matters if a run holds both entries: with b merged into a, [a, b, c] becomes [a, a, c]
  // and then [a, c].
  run.entryIds = [...new Set(run.entryIds.map((entryId) => (entryId === formerId ? id : entryId)))];
  run.evidence = run.evidence.map((piece) =>
    piece.entryId === formerId ? { ...piece, entryId: id } : piece,
  );
  for (const edge of run.edges) {
    edge.sourceEntryId = next(edge.sourceEntryId);
    edge.targetEntryId = next(edge.targetEntryId);
  }
}

/**
 * Finds an entry only if the run lists it, so an id from another run is treated like an unknown
 * one.
 */
function entryOfRun({ importEntries }: ProjectRecord, { entryIds }: AnalysisRecord, id: string): EntryRecord {
  return found(entryIds.includes(id) ? importEntries.get(id) : undefined);
}
