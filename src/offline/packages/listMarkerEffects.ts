import type { PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import type { OperationEffect } from '../offlineTypes.ts';

/** Returns the effect of writing a marker: the version of the closure's direction is incremented, too. */
export function listMarkerEffects({ affectedWork }: PackageCableEnd): OperationEffect[] {
  if (!affectedWork) return [];
  return [{ resource: `${affectedWork.id}|MUFFE_DIRECTION`, baseVersion: affectedWork.version, delta: 1 }];
}
