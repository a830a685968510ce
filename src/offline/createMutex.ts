/** Runs tasks one at a time, in the order of the calls. A failed task doesn't stop the next one. */
export type RunExclusive = <Result>(task: () => Promise<Result>) => Promise<Result>;

export function createMutex(): RunExclusive {
  let last: Promise<unknown> = Promise.resolve();
  return (task) => {
    const turn = last.then(task, task);
    last = turn;
    return turn;
  };
}
