type Task<Result> = () => Promise<Result>;

/**
 * Runs tasks in groups of `size`: each group starts when the whole previous group has ended. A task whose signal
 * aborts while it waits is never run.
 */
export function createConcurrencyLimit(size: number) {
  const waiting: Task<void>[] = [];
  let isOpen = true;

  async function letThrough(): Promise<void> {
    isOpen = false;
    // Tasks that are added synchronously join the same group.
    await Promise.resolve();
    while (waiting.length > 0) await Promise.all(waiting.splice(0, size).map((start) => start()));
    isOpen = true;
  }

  return function runLimited<Result>(task: Task<Result>, signal?: AbortSignal): Promise<Result> {
    return new Promise((resolve, reject) => {
      const start = () => task().then(resolve, reject);
      signal?.addEventListener('abort', () => {
        const place = waiting.indexOf(start);
        if (place >= 0) waiting.splice(place, 1);
        reject(signal.reason);
      });
      waiting.push(start);
      if (isOpen) void letThrough();
    });
  };
}
