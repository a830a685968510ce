import { type ApiPath, apiPath, joinPaths } from '../core/api/apiPath.ts';
import type { Rectangle } from '../core/contracts/pageGeometry.ts';

/** Where the server keeps a document. */
export function documentPath(projectId: string, documentId: string): ApiPath {
  return apiPath`/projects/${projectId}/documents/${documentId}`;
}

export function regionPath(projectId: string, documentId: string, regionId: string): ApiPath {
  return joinPaths(documentPath(projectId, documentId), apiPath`/regions/${regionId}`);
}

/** Where the client shows a place in a document. */
export function sourceLink(projectId: string, documentId: string, pageNumber: number, regionId: string) {
  return `/projects/${projectId}/documents/${documentId}?page=${pageNumber}&region=${regionId}`;
}

/** Where the client lets decide what a run derives from a document, at a place in it. */
export function topologyLink(
  projectId: string,
  documentId: string,
  place?: { readonly pageNumber: number; readonly rectangle: Rectangle },
) {
  const query = new URLSearchParams({ tab: 'topology' });
  if (place) {
    query.set('sourcePage', String(place.pageNumber));
    query.set('sourceRect', JSON.stringify(place.rectangle));
  }
  return `/projects/${projectId}/documents/${documentId}?${query}`;
}
