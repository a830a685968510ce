import { apiPath, withQuery } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import { SourceDocument } from '../core/contracts/documents.ts';
import { pageOf } from '../core/contracts/fields.ts';

const SourceDocumentPage = pageOf(SourceDocument);

/** Fetches one page of the documents that users can name as the source of a splice, newest first. */
export function sourceDocumentsQuery(projectId: string, page: number) {
  return readQuery(
    queryKeys.reziz('sourceDocs', projectId, page),
    withQuery(apiPath`/projects/${projectId}/source-documents`, { page }),
    SourceDocumentPage,
  );
}
