import { useQuery } from '@tanstack/react-query';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAnswerForQuery } from '../../core/api/readAnswerForQuery.ts';
import { readQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { UserRef } from '../../core/contracts/fields.ts';
import { WorkSummary } from '../../core/contracts/work.ts';
import { isRefusal } from '../../editing/useShownRecord.ts';
import { useRefreshStoredSummary, useRefreshStoredWork } from '../../offline/hooks/useRefreshStoredData.ts';
import { forgetWork, readWorkCache, writeWorkCache } from '../../offline/work/workCache.ts';

export const BOARD_FILTERS = ['search', 'kind', 'status', 'assignee', 'sort', 'remaining'] as const;

/** The filters and the sorting of the board. */
export type BoardFilters = Readonly<Partial<Record<(typeof BOARD_FILTERS)[number], string>>>;

export const POLL_MS = 5000;

/**
 * The state of a project's work, polled. While the answer for a new filter is pending, returns the last answer. If
 * the server refuses access to the project, returns nothing and deletes the cached data.
 */
export function useWorkBoard(projectId: string, user: Pick<User, 'id'>, filters: BoardFilters, page: number) {
  const path = withQuery(apiPath`/projects/${projectId}/work`, { ...filters, page });
  const cacheKey = `overview.${projectId}`;
  const query = useQuery({
    queryKey: queryKeys.workBoard(projectId, path),
    async queryFn(asked) {
      try {
        const found = await apiFetch(path, { signal: asked.signal });
        const answer = readAnswerForQuery(asked, WorkSummary, found, ['objects', 'activity', 'comments']);
        writeWorkCache(cacheKey, user.id, answer);
        return answer;
      } catch (error) {
        if (isRefusal(error)) forgetWork(cacheKey);
        throw error;
      }
    },
    retry: false,
    networkMode: 'always',
    refetchInterval: ({ state }) => (isRefusal(state.error) ? false : POLL_MS),
  });
  useRefreshStoredWork(query.data?.objects, projectId);
  useRefreshStoredSummary(projectId, query.data);
  const isClosed = isRefusal(query.error);
  const last = query.data ?? WorkSummary.safeParse(readWorkCache(cacheKey, user.id)).data;
  return { query, isClosed, work: isClosed ? undefined : last, list: path };
}

/** The users to whom work can be assigned. */
export function useWorkPeople(projectId: string): readonly UserRef[] {
  const path = apiPath`/projects/${projectId}/work/people`;
  const { data } = useQuery({
    ...readQuery(queryKeys.workPeople(projectId), path, UserRef.array()),
    refetchInterval: repeatAfterFailure,
  });
  return data ?? [];
}
