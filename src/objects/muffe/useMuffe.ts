import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { MuffeDetail } from '../../core/contracts/muffe.ts';
import { muffePath } from './muffePath.ts';

/** A closure as of the last half minute. */
export function useMuffe(projectId: string, muffeId: string) {
  return useQuery({
    ...readQuery(queryKeys.muffe(projectId, muffeId), muffePath({ projectId, id: muffeId }), MuffeDetail),
    refetchInterval: 30_000,
  });
}
