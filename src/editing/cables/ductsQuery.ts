import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { Microduct } from '../../core/contracts/bundles.ts';
import { pageOf } from '../../core/contracts/fields.ts';

const DuctPage = pageOf(Microduct);

export function ductsQuery(projectId: string, bundleId: string, page: number) {
  return readQuery(
    queryKeys.reziz('ducts', bundleId, page),
    apiPath`/projects/${projectId}/bundles/${bundleId}/ducts?page=${page}`,
    DuctPage,
  );
}
