import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { type ApiPath, withQuery } from '../../core/api/apiPath.ts';
import type { QueryKey } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ProjectMemberPage } from '../../core/contracts/projects.ts';

/** One page of people; the last one stands until the next has come. */
export function useUserList(queryKey: QueryKey, path: ApiPath, page: number) {
  return useQuery({
    ...readQuery(queryKey, withQuery(path, { page }), ProjectMemberPage),
    placeholderData: keepPreviousData,
  });
}
