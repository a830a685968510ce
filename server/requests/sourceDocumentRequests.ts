/*
 * Lists and adds a project's source documents: a new one is pushed to the end of the stored array,
 * and the list reverses a copy of it, so the stored order stays oldest first.
 */
import { type SourceDocument, SourceDocumentInput } from '../../src/core/contracts/documents.ts';
import { projectRequest } from '../http/request.ts';
import { takePage } from '../views/takePage.ts';

/** The documents from which a project's splices were read, newest first. */
export const sourceDocumentRequests = [
  projectRequest('GET /source-documents', {}, ({ project, query }) =>
    takePage(query, project.sourceDocuments.toReversed()),
  ),

  projectRequest('POST /source-documents', { adminOnly: true }, ({ project, read, change }) => {
    const document: SourceDocument = { id: change().newId(), ...read(SourceDocumentInput) };
    project.sourceDocuments.push(document);
    return document;
  }),
];
