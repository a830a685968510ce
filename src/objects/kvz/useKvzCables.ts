import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { CableConnectionWithDrum } from '../../core/contracts/cables.ts';
import { pageOf } from '../../core/contracts/fields.ts';

const CablePage = pageOf(CableConnectionWithDrum);

export interface KvzCablesProps {
  readonly projectId: string;
  readonly kvzId: string;
}

/** One page of the cables that end at a cabinet. */
export function useKvzCables({ projectId, kvzId }: KvzCablesProps, page: number) {
  return useQuery({
    ...readQuery(
      queryKeys.reziz('kvzCables', kvzId, page),
      apiPath`/projects/${projectId}/cables?kvzId=${kvzId}&page=${page}`,
      CablePage,
    ),
    placeholderData: keepPreviousData,
  });
}
