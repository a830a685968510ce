import { apiPath } from '../../core/api/apiPath.ts';
import { searchCreatedIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { KvzInput } from '../../core/contracts/kvz.ts';
import { ListedKvz } from '../../core/contracts/networkPlanning.ts';

/** Finds the new cabinet if the answer to its creation was lost. */
export function searchNewKvz(projectId: string, { number, address }: Pick<KvzInput, 'number' | 'address'>) {
  const path = apiPath`/projects/${projectId}/kvz?search=${number}`;
  return searchCreatedIn(
    queryKeys.targets('KVZ', projectId, path),
    path,
    ListedKvz,
    (row) => row.number === number && row.address === address,
  );
}
