import type { z } from 'zod';
import { apiPath, joinPaths } from '../core/api/apiPath.ts';
import { type PrepareSearch, searchAnswer } from '../core/api/findWritten.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readAllQuery } from '../core/api/readQuery.ts';
import { MuffeSpliceAssignment, PopSpliceAssignment } from '../core/contracts/splicePlans.ts';
import { type PlanKind, planKinds } from './planKinds.ts';

/** All splices of a closure's plan. */
export function muffeSplicesQuery(projectId: string, planId: string) {
  return splicesQuery('Muffe', projectId, planId, MuffeSpliceAssignment);
}

/** All splices of a POP's plan. */
export function popSplicesQuery(projectId: string, planId: string) {
  return splicesQuery('Pop', projectId, planId, PopSpliceAssignment);
}

type PlannedSplice = MuffeSpliceAssignment | PopSpliceAssignment;

/** The fields that identify a splice for a write. */
export type SplicePlace = Pick<PlannedSplice, 'id' | 'planId'> & { readonly popId?: string };

/**
 * Searches for a write to a splice after a lost answer. `find` returns a substitute for the answer if the splice
 * contains what was sent.
 */
export function searchSplice(
  projectId: string,
  { id, planId, popId }: SplicePlace,
  find: (splice: PlannedSplice) => unknown,
): PrepareSearch {
  const findIn = (splices: readonly PlannedSplice[]) => {
    const splice = splices.find((candidate) => candidate.id === id);
    return splice && find(splice);
  };
  return popId === undefined
    ? searchAnswer(muffeSplicesQuery(projectId, planId), findIn)
    : searchAnswer(popSplicesQuery(projectId, planId), findIn);
}

function splicesQuery<Splice extends z.ZodType>(
  kind: PlanKind,
  projectId: string,
  planId: string,
  contract: Splice,
) {
  const path = joinPaths(planKinds[kind].planPath(projectId, planId), apiPath`/assignments`);
  return readAllQuery(queryKeys.reziz(planKinds[kind].topics.assignments, planId, 'all'), path, contract);
}
