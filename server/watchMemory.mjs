// @ts-check
import { isMainThread, Worker, workerData } from 'node:worker_threads';

// Loaded before a script that reads an upload. What a file unfolds into can lie outside of the heap, where no option limits
// it, and a busy script can't watch itself.
if (isMainThread) {
  const mostBytes = Number(new URL(import.meta.url).searchParams.get('megabytes')) * 2 ** 20;
  new Worker(new URL(import.meta.url), { workerData: { mostBytes }, execArgv: [] }).unref();
} else if (workerData?.mostBytes) {
  setInterval(() => {
    if (process.memoryUsage.rss() > workerData.mostBytes) process.kill(process.pid, 'SIGABRT');
  }, 50);
}
