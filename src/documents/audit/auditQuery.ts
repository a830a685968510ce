import type { z } from 'zod';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';

/** The timeout is long, since the server computes these answers from the whole project. */
export function auditQuery<Contract extends z.ZodType>(projectId: string, path: ApiPath, contract: Contract) {
  return readQuery(queryKeys.projectAudit(projectId, path), path, contract, {
    timeoutMs: LONG_REQUEST_TIMEOUT_MS,
  });
}
