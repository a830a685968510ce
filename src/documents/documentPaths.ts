import { type ApiPath, apiPath } from '../core/api/apiPath.ts';

/** Where the server keeps a document. */
export function documentPath(projectId: string, documentId: string): ApiPath {
  return apiPath`/projects/${projectId}/documents/${documentId}`;
}

/** Where the client shows a place in a document. */
export function sourceLink(projectId: string, documentId: string, pageNumber: number, regionId: string) {
  return `/projects/${projectId}/documents/${documentId}?page=${pageNumber}&region=${regionId}`;
}
