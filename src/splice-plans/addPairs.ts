import { apiPath, joinPaths } from '../core/api/apiPath.ts';
import type { PrepareSearch } from '../core/api/findWritten.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readAllQuery } from '../core/api/readQuery.ts';
import { type ServerWrite, serverWrite } from '../core/api/serverWrite.ts';
import { type AssignmentBatchInput, MuffeSpliceAssignment } from '../core/contracts/splicePlans.ts';
import { planKinds } from './planKinds.ts';

/** Adds splices to a closure's draft. Sent again after a lost answer, it finds them. */
export function addPairs(projectId: string, planId: string, input: AssignmentBatchInput): ServerWrite {
  const path = joinPaths(planKinds.Muffe.planPath(projectId, planId), apiPath`/assignments`);
  const assignments = readAllQuery(queryKeys.reziz('tasks', planId, 'all'), path, MuffeSpliceAssignment);
  // A tube is spliced once in a plan: where all pairs are there, they are these.
  const search: PrepareSearch = async (cache) => async () => {
    const splices = await cache.fetchQuery({ ...assignments, staleTime: 0, retry: false });
    const isThere = input.pairs.every(({ sourceTubeId, targetTubeId }) =>
      splices.some(({ source, target }) => source.id === sourceTubeId && target.id === targetTubeId),
    );
    return isThere ? splices : undefined;
  };
  return serverWrite<AssignmentBatchInput>('POST', path, input, search);
}
