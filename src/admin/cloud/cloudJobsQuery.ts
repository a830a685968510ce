import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { CloudJobs } from '../../core/contracts/cloudStorage.ts';

/** The latest uploads to the company's cloud. */
export function cloudJobsQuery() {
  return readQuery(queryKeys.cloudJobs(), apiPath`/cloud/jobs?limit=${50}`, CloudJobs);
}
