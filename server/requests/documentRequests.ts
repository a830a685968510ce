/*
 * Answers the requests for a project's PDF documents: lists, upload, edits, withdrawal, the file
 * itself, versions and comparison. Routes with a document id find the record through documentOf,
 * which also decides who may open a withdrawn one. Changes go through the functions of
 * changeDocument, and answers that show a document are built by viewOf after the change. Records
 * and file bytes are kept apart, linked by the project's and the document's id.
 */
import {
  type DocumentComparison,
  DocumentInput,
  DocumentUploadInput,
  type UploadedDocument,
} from '../../src/core/contracts/documents.ts';
import { VersionInput } from '../../src/core/contracts/fields.ts';
import { addDocument, makePrimary, updateDocument, withdrawDocument } from '../changes/changeDocument.ts';
import { readPdf } from '../documents/readPdf.ts';
import { answerRange } from '../http/answerRange.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import type { DocumentRecord } from '../records/documents.ts';
import { documentView } from '../views/documentView.ts';
import { pageOfViews } from '../views/takePage.ts';

/**
 * 75 MiB, which is 78,643,200 bytes.
 */
const longestFile = 75 * 1024 * 1024;

/** A project's plans in PDF. */
export const documentRequests = [
  projectRequest('GET /documents', {}, (call) => {
    // A Map keeps the order of insertion, so reversing it puts the newest upload first.
    const documents = [...call.project.documents.values()].filter(({ withdrawnAt }) => withdrawnAt === null);
    return pageOfViews(call.query, documents.reverse(), (document) => viewOf(call, document));
  }),

  projectRequest('GET /documents/primary', {}, (call) => {
    // This search doesn't look at withdrawnAt. It relies on a withdrawal clearing the primary
    // mark.
    const primary = [...call.project.documents.values()].find(({ isPrimary }) => isPrimary);
    return { document: primary ? viewOf(call, primary) : null };
  }),

  projectRequest('POST /documents/upload', { adminOnly: true, maxBytes: 2 * longestFile }, async (call) => {
    const { store, project, bytes, headers, change } = call;
    if (headers['content-type'] !== 'application/pdf') throw new Refusal(415, 'PDF_TYPE_INVALID');
    // The route accepts bodies up to twice this limit, so a file of 80 MiB still arrives here and
    // gets a PDF code of its own.
    if (bytes.length > longestFile) throw new Refusal(413, 'PDF_TOO_LARGE');
    const input = readMetadata(headers['x-document-metadata']);
    // Reading comes before any change to the project, so a refused or aborted file leaves no
    // record. The signal lets the reading stop when the call is aborted.
    const pages = await readPdf(bytes, call.signal);
    const document = addDocument(project, change(), input, { bytes, pages });
    // The file is stored under the document's id, which exists only once the record has been
    // added.
    store.files.write(project.id, document.id, bytes);
    // Equal bytes are no reason to refuse an upload. The answer merely names the oldest other
    // document with the same hash.
    const twin = [...project.documents.values()].find(
      ({ id, sha256 }) => id !== document.id && sha256 === document.sha256,
    );
    return { ...viewOf(call, document), ...(twin && { identicalToId: twin.id }) } satisfies UploadedDocument;
  }),

  projectRequest('GET /documents/:documentId', {}, (call) => viewOf(call, documentOf(call))),

  projectRequest('PATCH /documents/:documentId', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    const document = documentOf(call);
    updateDocument(project, document, change(), read(DocumentInput));
    return viewOf(call, document);
  }),

  projectRequest('DELETE /documents/:documentId', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    // The record stays in the project with its withdrawal date, so that documentOf can still tell
    // a withdrawn document from an unknown one.
    withdrawDocument(project, documentOf(call), change(), read(VersionInput).version);
    return {};
  }),

  projectRequest('PUT /documents/:documentId/primary', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    const document = documentOf(call);
    makePrimary(project, document, change(), read(VersionInput).version);
    return viewOf(call, document);
  }),

  projectRequest('GET /documents/:documentId/file', {}, (call) => {
    const { store, project, headers } = call;
    const { id, originalName } = documentOf(call);
    const bytes = store.files.read(project.id, id);
    // The record can exist while the store has no bytes for it.
    if (bytes === undefined) throw new Refusal(404, 'PDF_NOT_AVAILABLE');
    // The name is percent-encoded because a header can't carry it as it is: Süd.pdf becomes
    // S%C3%BCd.pdf. With no-store, browsers keep no copy, so opening the file again repeats the
    // check in documentOf.
    return answerRange(bytes, headers.range, {
      'Content-Type': 'application/pdf',
      'Content-Disposition': `inline; filename*=UTF-8''${encodeURIComponent(originalName)}`,
      'Cache-Control': 'no-store',
    });
  }),

  projectRequest('GET /documents/:documentId/versions', {}, (call) => {
    const open = documentOf(call);
    // The opened document is listed even if it is withdrawn, which only an administrator can
    // reach. With one of three versions withdrawn, opening that one lists 3, and opening another
    // lists 2.
    const chain = [...call.project.documents.values()].filter(
      (other) => other === open || (other.chainId === open.chainId && other.withdrawnAt === null),
    );
    return pageOfViews(call.query, chain.reverse(), (document) => viewOf(call, document));
  }),

  projectRequest('GET /documents/:documentId/compare/:otherId', {}, (call): DocumentComparison => {
    const documents = [documentOf(call), documentOf(call, 'otherId')];
    // Equal hashes collapse into one element, so a size of 1 means identical files.
    const contents = new Set(documents.map(({ sha256 }) => sha256));
    return { identical: contents.size === 1, documents: documents.map((document) => viewOf(call, document)) };
  }),
];

/** Finds the document that the path names. Employees can't open a withdrawn one. */
export function documentOf({ project, param, user }: ProjectCall, name = 'documentId'): DocumentRecord {
  const document = found(project.documents.get(param(name)));
  if (document.withdrawnAt !== null && user.role !== 'ADMIN') throw new Refusal(403, 'DOCUMENT_WITHDRAWN');
  return document;
}

function viewOf({ store, project }: ProjectCall, document: DocumentRecord) {
  return documentView(store, project, document);
}

function readMetadata(header: string | string[] | undefined): DocumentUploadInput {
  try {
    // A missing header becomes the text "undefined", which doesn't decode to JSON. It therefore
    // ends in the same refusal as broken JSON or a field that the contract rejects.
    return DocumentUploadInput.parse(JSON.parse(Buffer.from(String(header), 'base64url').toString()));
  } catch {
    throw new Refusal(400, 'PDF_METADATA_INVALID');
  }
}
