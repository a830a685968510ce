import { isOfflineError } from '../offlineError.ts';

/** Repeats a read-modify-write step until no concurrent write interferes, or the tries are used up. */
export async function retryConflicts<Result>(step: () => Promise<Result>, tries = 10): Promise<Result> {
  for (let triesLeft = tries - 1; ; triesLeft -= 1) {
    try {
      return await step();
    } catch (error) {
      if (triesLeft === 0 || !isOfflineError(error, 'OFFLINE_LOCAL_CONFLICT')) throw error;
    }
  }
}
