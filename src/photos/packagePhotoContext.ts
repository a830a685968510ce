import type { PhotoContext } from '../core/contracts/workPhotos.ts';
import { nameObject } from '../core/display/nameObject.ts';
import type { StoredPackage } from '../offline/offlineTypes.ts';
import { photoScopes } from './photoScopes.ts';
import type { PackagePhotoPolicy } from './photoSettings.ts';

export interface OfflinePhotoContext extends PhotoContext {
  readonly policy?: PackagePhotoPolicy;
}

/**
 * Returns the data about an object that is needed to take photos of it, from a stored package. Returns undefined if
 * the package doesn't contain the object.
 */
export function packagePhotoContext(
  stored: Pick<StoredPackage, 'objects' | 'snapshots' | 'cables' | 'photoPolicy'>,
  objectId: string,
): OfflinePhotoContext | undefined {
  const { objects, snapshots, cables, photoPolicy } = stored;
  const object = objects.find(({ id }) => id === objectId);
  const snapshot = snapshots.find(({ id }) => id === objectId);
  if (!object || !snapshot) return undefined;
  return {
    label: nameObject(object),
    scopes: photoScopes(object.kind, snapshot.data, object, cables),
    policy: photoPolicy,
  };
}
