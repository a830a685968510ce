type Task<Result> = () => Promise<Result>;

/**
 * Lets tasks through in groups of `size`: the next group starts when the whole last one has ended. A task whose
 * signal aborts before its turn is never started.
 */
export function createConcurrencyLimit(size: number) {
  const waiting: Task<void>[] = [];
  let isOpen = true;

  async function letThrough(): Promise<void> {
    isOpen = false;
    // Whoever asks in the same turn belongs to the same group.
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
