import { type ApiPath, apiPath, joinPaths } from '../core/api/apiPath.ts';
import type { Rectangle } from '../core/contracts/pageGeometry.ts';

/** Path of a document on the server. */
export function documentPath(projectId: string, documentId: string): ApiPath {
  return apiPath`/projects/${projectId}/documents/${documentId}`;
}

export function regionPath(projectId: string, documentId: string, regionId: string): ApiPath {
  return joinPaths(documentPath(projectId, documentId), apiPath`/regions/${regionId}`);
}

/** Link to a region in the viewer of a document. */
export function sourceLink(projectId: string, documentId: string, pageNumber: number, regionId: string) {
  return `/projects/${projectId}/documents/${documentId}?page=${pageNumber}&region=${regionId}`;
}

/**
 * Link to the topology tab, where the office reviews what an analysis has derived from the document. With a
 * `place`, the tab also shows that part of the page.
 */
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
