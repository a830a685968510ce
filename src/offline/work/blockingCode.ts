import type { WorkAssignment } from '../../core/contracts/work.ts';

/** What holds a splice up. A cabinet that isn't ready holds nobody up. */
export function blockingCode({ blocked }: WorkAssignment): string | undefined {
  return blocked && blocked !== 'WORK_KVZ_NOT_READY' ? blocked : undefined;
}
