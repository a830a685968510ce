import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { type Muffe, MuffeCableWork } from '../../core/contracts/muffe.ts';
import { muffePath } from './muffePath.ts';

const WorkPage = pageOf(MuffeCableWork);

/** One page of a closure's directions. */
export function useMuffeWorks(muffe: Pick<Muffe, 'projectId' | 'id'>, page: number) {
  return useQuery({
    ...muffeWorksQuery(muffe, page),
    refetchInterval: 30_000,
    placeholderData: keepPreviousData,
  });
}

export function muffeWorksQuery(muffe: Pick<Muffe, 'projectId' | 'id'>, page: number) {
  return readQuery(
    queryKeys.works(muffe.projectId, muffe.id, page),
    joinPaths(muffePath(muffe), apiPath`/works?page=${page}`),
    WorkPage,
  );
}
