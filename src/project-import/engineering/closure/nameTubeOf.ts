import type { EngineeringCable } from '../../../core/contracts/engineeringWorkspace.ts';
import { nameTube, type SpliceSide } from '../../../core/display/nameTube.ts';

/** What people call a tube of a cable, whichever side of a splice it's on. That tells only where the cable is missing. */
export function nameTubeOf(
  cable: Pick<EngineeringCable, 'fromType' | 'toType'> | undefined,
  number: string,
  side: SpliceSide,
): string {
  const types = [cable?.fromType, cable?.toType].map((type) => type?.toUpperCase());
  const reach = (...wanted: string[]) => types.find((type) => wanted.includes(type ?? '')) ?? null;
  return nameTube(number || '—', cable && { popId: reach('POP', 'MFG'), kvzId: reach('KVZ') }, side);
}
