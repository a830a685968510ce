import { useMemo } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { toNotSavedError } from '../../core/api/toNotSavedError.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { isUsablePackage } from '../../offline/packages/isUsablePackage.ts';
import { snapshotIssuedAt } from '../../offline/packages/snapshotIssuedAt.ts';
import type { FieldWrite, FieldWrites } from './FieldWrite.ts';
import { fieldErrorCode } from './fieldErrorCode.ts';

/**
 * Returns the functions that queue everything the crew enters at an object of the package. `begunWith` is the package
 * with which unsaved input was begun.
 */
export function useFieldWrites(
  stored: StoredPackage | undefined,
  runFieldWrite: (write: () => Promise<unknown>) => Promise<void>,
  begunWith: StoredPackage | undefined,
): FieldWrites {
  const layer = useOfflineLayer();
  return useMemo(() => {
    const queue = (write: FieldWrite, showStored?: () => Promise<void>) =>
      runFieldWrite(async () => {
        // For a deleted or revoked project, the queue itself throws the error with the right reason.
        const isClosed = stored?.deleted || stored?.revoked;
        if (!stored || !(isClosed || isUsablePackage(stored))) {
          throw new ApiError(409, 'OFFLINE_PACKAGE_EXPIRED');
        }
        const operation = {
          ...write,
          projectId: stored.project.id,
          snapshotAt: snapshotIssuedAt(stored, write),
          begunWith,
        };
        await layer.queueFieldOperation(operation).catch((failure) => {
          throw toNotSavedError(failure);
        });
        await showStored?.();
      });
    return {
      queueFieldWrite: (write, showStored) =>
        queue(write, showStored).then(
          () => true,
          () => false,
        ),
      queueFromDialog: async (write) => {
        try {
          await queue(write);
        } catch (failure) {
          // Dialogs need an `ApiError` to find the text for its code.
          throw failure instanceof ApiError ? failure : new ApiError(409, fieldErrorCode(failure));
        }
      },
    };
  }, [layer, stored, runFieldWrite, begunWith]);
}
