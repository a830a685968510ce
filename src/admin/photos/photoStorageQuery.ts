import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type CloudDrive, PhotoStorageState } from '../../core/contracts/photoStorage.ts';

/** Where the company's photos are stored, and the settings of the drives. */
export function photoStorageQuery() {
  return readQuery(queryKeys.photoStorage(), apiPath`/storage/photo`, PhotoStorageState);
}

export function configOf({ providers }: PhotoStorageState, drive: CloudDrive) {
  return drive === 'ONEDRIVE' ? providers.onedrive : providers.googleDrive;
}
