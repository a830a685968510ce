import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery, readQuery } from '../../core/api/readQuery.ts';
import { ProjectDocument } from '../../core/contracts/documents.ts';
import { documentPath } from '../documentPaths.ts';

export function documentQuery(projectId: string, documentId: string) {
  const path = documentPath(projectId, documentId);
  return readQuery(queryKeys.document(projectId, documentId), path, ProjectDocument);
}

/** All documents of a project, except withdrawn ones. */
export function allDocumentsQuery(projectId: string) {
  return readAllQuery(
    queryKeys.documents(projectId, 'all'),
    apiPath`/projects/${projectId}/documents`,
    ProjectDocument,
  );
}
