import { type ApiPath, apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { MicroductBundle } from '../../core/contracts/bundles.ts';
import { pageOf } from '../../core/contracts/fields.ts';

const BundlePage = pageOf(MicroductBundle);

export function bundleListQuery(projectId: string, page: number, search: string) {
  return readQuery(
    queryKeys.reziz('bundleList', projectId, page, search),
    withQuery(apiPath`/projects/${projectId}/bundles`, { page, search }),
    BundlePage,
  );
}

export function bundlePath({ projectId, id }: Pick<MicroductBundle, 'projectId' | 'id'>): ApiPath {
  return apiPath`/projects/${projectId}/bundles/${id}`;
}

export function bundleQuery(projectId: string, id: string) {
  return readQuery(queryKeys.reziz('bundle', id), bundlePath({ projectId, id }), MicroductBundle);
}
