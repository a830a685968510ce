import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { type ApiPath, withQuery } from '../../core/api/apiPath.ts';
import type { QueryKey } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ProjectMemberPage } from '../../core/contracts/projects.ts';

/** One page of users. The previous page stays visible until the next one has loaded. */
export function useUserList(queryKey: QueryKey, path: ApiPath, page: number) {
  return useQuery({
    ...readQuery(queryKey, withQuery(path, { page }), ProjectMemberPage),
    placeholderData: keepPreviousData,
  });
}
