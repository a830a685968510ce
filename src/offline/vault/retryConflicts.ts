import { isOfflineError } from '../offlineError.ts';

/** Repeats a step of reading, deciding and writing until no other write comes between. */
export async function retryConflicts<Result>(step: () => Promise<Result>, tries = 10): Promise<Result> {
  for (let triesLeft = tries - 1; ; triesLeft -= 1) {
    try {
      return await step();
    } catch (error) {
      if (triesLeft === 0 || !isOfflineError(error, 'OFFLINE_LOCAL_CONFLICT')) throw error;
    }
  }
}
