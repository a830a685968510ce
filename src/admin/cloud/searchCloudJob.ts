import { ApiError } from '../../core/api/ApiError.ts';
import { type PrepareSearch, searchIn } from '../../core/api/findWritten.ts';
import type { CloudJob } from '../../core/contracts/cloudStorage.ts';
import { cloudJobsQuery } from './cloudJobsQuery.ts';

/**
 * Finds the outcome of an upload that a command has started, since the connection may break long before the upload
 * ends.
 */
export function searchCloudJob(isWanted: (job: CloudJob) => boolean): PrepareSearch {
  const log = cloudJobsQuery();
  return async (cache, write) => {
    // The cached log may lack uploads that others have started, which would then look new.
    await cache.invalidateQueries({ queryKey: log.queryKey, refetchType: 'none' });
    const search = searchIn(log, (now, before) => {
      const known = new Set(before.items.map(nameState));
      const job = now.items.find((candidate) => isWanted(candidate) && !known.has(nameState(candidate)));
      if (job && !hasEnded(job)) throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
      return job && { job };
    });
    return search(cache, write);
  };
}

function nameState({ id, status, completedAt }: CloudJob): string {
  return [id, status, completedAt].join(' ');
}

function hasEnded({ status }: CloudJob): boolean {
  return status === 'SUCCEEDED' || status === 'FAILED';
}
