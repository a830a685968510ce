import type { WorkAssignment } from '../../core/contracts/work.ts';

/**
 * The error code of what blocks a splice, or undefined. Ignores a cabinet that isn't ready, since that never blocks
 * a splice at a closure. Splices at a POP do wait for the cabinet.
 */
export function blockingCode({ blocked }: WorkAssignment): string | undefined {
  return blocked && blocked !== 'WORK_KVZ_NOT_READY' ? blocked : undefined;
}
