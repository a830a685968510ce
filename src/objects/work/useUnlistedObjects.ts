import { type UseQueryResult, useQueries } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { WorkObject } from '../../core/contracts/work.ts';
import { POLL_MS } from './useWorkBoard.ts';

/** The current state of objects that are still on the board, but not in the server's list any more. */
export function useUnlistedObjects(
  projectId: string,
  retained: readonly WorkObject[],
  listed: readonly WorkObject[],
): readonly WorkObject[] {
  const listedIds = new Set(listed.map(({ id }) => id));
  const missing = retained.filter(({ id }) => !listedIds.has(id));
  return useQueries({
    queries: missing.map((object) => ({
      ...namesakesQuery(projectId, object),
      // The more objects there are, the longer the interval, so that they don't cause more requests than the board
      // itself.
      refetchInterval: POLL_MS * missing.length,
    })),
    combine: joinAnswers,
  });
}

/** All objects of the same kind whose name matches, whatever the filters of the board are. */
export function namesakesQuery(projectId: string, { kind, label }: WorkObject) {
  const path = apiPath`/projects/${projectId}/work?kind=${kind}&search=${label}`;
  return readAllQuery(queryKeys.workBoard(projectId, path), path, WorkObject, { listField: 'objects' });
}

function joinAnswers(answers: readonly UseQueryResult<WorkObject[]>[]): readonly WorkObject[] {
  return answers.flatMap(({ data }) => data ?? []);
}
