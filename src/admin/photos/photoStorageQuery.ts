import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { PhotoStorageState } from '../../core/contracts/photoStorage.ts';

/** Where the company's photos are stored, and the settings of the drives. */
export function photoStorageQuery() {
  return readQuery(queryKeys.photoStorage(), apiPath`/storage/photo`, PhotoStorageState);
}
