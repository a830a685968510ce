import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { CloudConfig } from '../../core/contracts/cloudStorage.ts';

/** The company's cloud as it is set up, and how its uploads stand. */
export function cloudConfigQuery() {
  return readQuery(queryKeys.cloudConfig(), apiPath`/cloud/config`, CloudConfig);
}
