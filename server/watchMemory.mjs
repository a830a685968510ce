// @ts-check
import { isMainThread, Worker, workerData } from 'node:worker_threads';

// Preloaded into the process that reads an upload. Decompressed data may lie outside the heap, where no option
// limits it. The check runs in a worker thread, since a busy main thread can't run it.
if (isMainThread) {
  const mostBytes = Number(new URL(import.meta.url).searchParams.get('megabytes')) * 2 ** 20;
  new Worker(new URL(import.meta.url), { workerData: { mostBytes }, execArgv: [] }).unref();
} else if (workerData?.mostBytes) {
  setInterval(() => {
    if (process.memoryUsage.rss() > workerData.mostBytes) process.kill(process.pid, 'SIGABRT');
  }, 50);
}
