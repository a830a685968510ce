import { type ApiPath, apiPath, joinPaths } from '../core/api/apiPath.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../core/api/requestTimeout.ts';
import { apiFetch } from '../core/api/serverClient.ts';
import { readAnswer } from '../core/contracts/readAnswer.ts';
import { PlanValidation } from '../core/contracts/splicePlans.ts';

/** Fetches what a draft still lacks. The timeout is long, since the server checks the whole plan. */
export async function fetchValidation(planPath: ApiPath): Promise<PlanValidation> {
  const path = joinPaths(planPath, apiPath`/validation`);
  return readAnswer(PlanValidation, await apiFetch(path, { timeoutMs: LONG_REQUEST_TIMEOUT_MS }));
}
