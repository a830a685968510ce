import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { CloudConfig } from '../../core/contracts/cloudStorage.ts';

/** The settings of the company's cloud storage, and the state of its uploads. */
export function cloudConfigQuery() {
  return readQuery(queryKeys.cloudConfig(), apiPath`/cloud/config`, CloudConfig);
}
