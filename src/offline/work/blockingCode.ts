import type { WorkAssignment } from '../../core/contracts/work.ts';

/** The error code of what blocks a splice, or undefined. A cabinet that isn't ready doesn't block it. */
export function blockingCode({ blocked }: WorkAssignment): string | undefined {
  return blocked && blocked !== 'WORK_KVZ_NOT_READY' ? blocked : undefined;
}
