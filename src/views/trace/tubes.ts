import type { WorkAssignment } from '../../core/contracts/work.ts';

/** One tube of a cable. */
export interface Tube {
  readonly cableId: string;
  readonly number: number;
}

export function tubeKey({ cableId, number }: Tube): string {
  return `${cableId}#${number}`;
}

export function sourceTubeOf({ sourceCableId, sourceTube }: WorkAssignment): Tube | null {
  return readTube(sourceCableId, sourceTube);
}

export function targetTubeOf({ targetCableId, targetTube }: WorkAssignment): Tube | null {
  return readTube(targetCableId, targetTube);
}

/** Returns null if the cable or the number is unknown. */
export function readTube(cableId: string | null | undefined, number: number | null | undefined): Tube | null {
  return cableId && isInteger(number) ? { cableId, number } : null;
}

function isInteger(value: number | null | undefined): value is number {
  return Number.isInteger(value);
}
