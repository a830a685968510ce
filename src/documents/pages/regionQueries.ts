import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery, readQuery } from '../../core/api/readQuery.ts';
import { SourceRegion, SourceRegionPage } from '../../core/contracts/sourceRegions.ts';
import { documentPath, regionPath } from '../documentPaths.ts';

/** A page of the list of regions on one page of the PDF. */
export function regionsQuery(projectId: string, documentId: string, pageNumber: number, page: number) {
  const path = withQuery(regionsPath(projectId, documentId), { pageNumber, page });
  return readQuery(queryKeys.documentPart(projectId, path), path, SourceRegionPage);
}

export function allRegionsQuery(projectId: string, documentId: string, pageNumber: number) {
  const path = withQuery(regionsPath(projectId, documentId), { pageNumber });
  return readAllQuery(queryKeys.documentPart(projectId, path), path, SourceRegion);
}

export function regionQuery(projectId: string, documentId: string, regionId: string) {
  const path = regionPath(projectId, documentId, regionId);
  return readQuery(queryKeys.documentPart(projectId, path), path, SourceRegion);
}

export function regionsPath(projectId: string, documentId: string) {
  return joinPaths(documentPath(projectId, documentId), apiPath`/regions`);
}
