import type { PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import type { OperationEffect } from '../offlineTypes.ts';

/** A marker counts as a change of the closure's direction, too. */
export function listMarkerEffects({ affectedWork }: PackageCableEnd): OperationEffect[] {
  if (!affectedWork) return [];
  return [{ resource: `${affectedWork.id}|MUFFE_DIRECTION`, baseVersion: affectedWork.version, delta: 1 }];
}
