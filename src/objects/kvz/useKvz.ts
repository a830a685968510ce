import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { KvzDetail } from '../../core/contracts/kvz.ts';

export function useKvz(projectId: string, kvzId: string) {
  return useQuery({ ...kvzQuery({ projectId, id: kvzId }), refetchInterval: 30_000 });
}

export function kvzQuery({ projectId, id }: Pick<KvzDetail, 'projectId' | 'id'>) {
  return readQuery(queryKeys.kvz(projectId, id), apiPath`/projects/${projectId}/kvz/${id}`, KvzDetail, {
    lists: ['checklist', 'issues'],
  });
}
