import type { EngineeringCable } from '../../../core/contracts/engineeringWorkspace.ts';
import { nameTube, type SpliceSide } from '../../../core/display/nameTube.ts';

/** Returns the name of a cable's tube. The side of the splice matters only if the cable is unknown. */
export function nameTubeOf(
  cable: Pick<EngineeringCable, 'fromType' | 'toType'> | undefined,
  number: string,
  side: SpliceSide,
): string {
  const types = [cable?.fromType, cable?.toType].map((type) => type?.toUpperCase());
  const reach = (...wanted: string[]) => types.find((type) => wanted.includes(type ?? '')) ?? null;
  return nameTube(number || '—', cable && { popId: reach('POP', 'MFG'), kvzId: reach('KVZ') }, side);
}
