/*
 * Manages source documents and their versions. The versions of a document are separate records
 * that share a chainId, and the isCurrent and isPrimary flags move between them when a version is
 * added or withdrawn. Records stay in the project after that. Changes are logged through
 * logAtDocument, which other modules also use for runs, entries and edges.
 */
import { createHash } from 'node:crypto';
import type { DocumentInput, DocumentUploadInput } from '../../src/core/contracts/documents.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { ActivityAction } from '../records/activityActions.ts';
import type { DocumentRecord, TextLine } from '../records/documents.ts';
import type { DocumentPartKind } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * The content of an upload, with one list of text lines for each page.
 */
interface UploadedFile {
  readonly bytes: Buffer;
  readonly pages: readonly (readonly TextLine[])[];
}

/** Adds a document, or a new version of one. Regions and entries of the former version stay with that version. */
export function addDocument(
  project: ProjectRecord,
  change: Change,
  input: DocumentUploadInput,
  { bytes, pages }: UploadedFile,
): DocumentRecord {
  const { title, documentVersion, originalName, previousId, previousVersion } = input;
  const previous = previousId === undefined ? undefined : found(project.documents.get(previousId));
  if (previous !== undefined) {
    // Only the current version can get a successor, which keeps a chain from branching.
    if (!previous.isCurrent) throw new Refusal(409, 'DOCUMENT_REPLACED');
    if (previous.version !== previousVersion) throw new Refusal(409, 'DOCUMENT_VERSION_CHANGED');
  }
  const id = change.newId();
  const document: DocumentRecord = {
    id,
    chainId: previous?.chainId ?? id,
    createdAt: change.at,
    uploadedById: change.userId,
    ...{ title, documentVersion, originalName, pages },
    description: input.description || null,
    byteSize: bytes.length,
    sha256: createHash('sha256').update(bytes).digest('hex'),
    status: 'UPLOADED',
    isCurrent: true,
    isPrimary: previous?.isPrimary ?? false,
    version: 0,
    withdrawnAt: null,
    draftId: null,
  };
  if (previous !== undefined) {
    Object.assign(previous, { isCurrent: false, isPrimary: false });
    // Makes edits that were based on the former state stale.
    previous.version += 1;
  }
  project.documents.set(id, document);
  logAtDocument(project, change, 'SOURCE_DOCUMENT_CREATED', document, { changes: { name: title } });
  return document;
}

export function updateDocument(
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  { version, title, description, status }: DocumentInput,
): void {
  const next = nextVersion(document.version, version);
  // Title and description of a replaced version can still be changed, but its status can't.
  if (status !== undefined && !document.isCurrent) throw new Refusal(409, 'DOCUMENT_VERSION_CHANGED');
  Object.assign(document, {
    ...{ version: next, title, description: description || null, status: status ?? document.status },
  });
  logAtDocument(project, change, 'DOCUMENT_UPDATED', document, { changes: { title, status } });
}

/**
 * Marks a document as withdrawn, but keeps its file, regions and entries. If it was the current version, the newest
 * remaining one becomes current.
 */
export function withdrawDocument(
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  version: number,
): void {
  document.version = nextVersion(document.version, version);
  // Set before the search below, so that the document can't find itself as its own successor.
  document.withdrawnAt = change.at;
  const { chainId, isCurrent, isPrimary } = document;
  // A Map keeps the order of insertion and addDocument appends, so the last match is the newest.
  // With versions A, B and C, withdrawing C makes B current, and B also becomes primary if C was.
  const newest = [...project.documents.values()].findLast(
    (other) => other.chainId === chainId && other.withdrawnAt === null,
  );
  Object.assign(document, { isCurrent: false, isPrimary: false });
  // Withdrawing an older version leaves the current one alone. If no version remains, the chain
  // has no current one.
  if (isCurrent && newest) {
    Object.assign(newest, { isCurrent, isPrimary });
    newest.version += 1;
  }
  logAtDocument(project, change, 'DOCUMENT_WITHDRAWN', document);
}

export function makePrimary(
  project: ProjectRecord,
  document: DocumentRecord,
  change: Change,
  version: number,
): void {
  if (!document.isCurrent) throw new Refusal(409, 'DOCUMENT_REPLACED');
  document.version = nextVersion(document.version, version);
  // Clears the flag on every other document in the project, so that exactly one is primary. The
  // versions of the others don't change.
  for (const other of project.documents.values()) other.isPrimary = other === document;
  logAtDocument(project, change, 'DOCUMENT_UPDATED', document, { changes: { isPrimary: true } });
}

interface Place {
  /** The changed part, if the change isn't about the document itself. */
  readonly part?: { readonly kind: DocumentPartKind; readonly id: string };
  readonly page?: number;
  /**
   * The new values, or other details worth keeping in the log.
   */
  readonly changes?: Readonly<Record<string, unknown>>;
}

/** Logs a change of a document, or of one of its parts. */
export function logAtDocument(
  project: ProjectRecord,
  change: Change,
  action: ActivityAction,
  { id: documentId }: DocumentRecord,
  { part = { kind: 'SourceDocument', id: documentId }, page, changes = {} }: Place = {},
): void {
  project.activity.push({
    ...{ id: change.newId(), action, createdAt: change.at, actorId: change.userId },
    ...{ kind: part.kind, objectId: part.id, changes },
    source: { documentId, page: page ?? null },
  });
}
