import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type Muffe, MuffeDetail } from '../../core/contracts/muffe.ts';
import { muffePath } from './muffePath.ts';

export function useMuffe(projectId: string, muffeId: string) {
  return useQuery({ ...muffeQuery({ projectId, id: muffeId }), refetchInterval: 30_000 });
}

export function muffeQuery(muffe: Pick<Muffe, 'projectId' | 'id'>) {
  return readQuery(queryKeys.muffe(muffe.projectId, muffe.id), muffePath(muffe), MuffeDetail, {
    lists: ['checklist', 'houseDropDocumentation'],
  });
}
