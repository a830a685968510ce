import { type UseQueryResult, useQueries } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { WorkObject } from '../../core/contracts/work.ts';
import { POLL_MS } from './useWorkBoard.ts';

/** What the server says of objects that stand on the board and that its list no longer names. */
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
      // However many they are, they ask no more often than the board itself.
      refetchInterval: POLL_MS * missing.length,
    })),
    combine: joinAnswers,
  });
}

/** The objects of a kind that are called like this one, wherever filters and order have put them. */
export function namesakesQuery(projectId: string, { kind, label }: WorkObject) {
  const path = apiPath`/projects/${projectId}/work?kind=${kind}&search=${label}`;
  return readAllQuery(queryKeys.workBoard(projectId, path), path, WorkObject, { listField: 'objects' });
}

function joinAnswers(answers: readonly UseQueryResult<WorkObject[]>[]): readonly WorkObject[] {
  return answers.flatMap(({ data }) => data ?? []);
}
