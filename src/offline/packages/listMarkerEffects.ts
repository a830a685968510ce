import type { PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import type { OperationEffect } from '../offlineTypes.ts';

/** Writing a marker also increments the version of the closure's direction. */
export function listMarkerEffects({ affectedWork }: PackageCableEnd): OperationEffect[] {
  if (!affectedWork) return [];
  return [{ resource: `${affectedWork.id}|MUFFE_DIRECTION`, baseVersion: affectedWork.version, delta: 1 }];
}
