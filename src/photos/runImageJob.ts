import {
  type ImageJobAnswer,
  type ImageJobInput,
  type ImageJobName,
  type ImageJobOutput,
  imageJobs,
} from './imageJobs.ts';
import { PictureSizeError } from './PictureSizeError.ts';

/** Runs a job in a worker, so that the page stays responsive. Runs it in the page if no worker can be started. */
export async function runImageJob<Name extends ImageJobName>(
  name: Name,
  input: ImageJobInput<Name>,
): Promise<ImageJobOutput<Name>> {
  const answer = await askWorker(name, input);
  if (answer === undefined) return imageJobs[name](input);
  if ('failure' in answer) {
    throw answer.size ? new PictureSizeError(answer.size) : new Error(answer.failure);
  }
  return answer.output;
}

/**
 * Starts a new worker for each job, so that all its memory is freed afterwards. Returns undefined if it can't
 * start.
 */
async function askWorker<Name extends ImageJobName>(
  name: Name,
  input: ImageJobInput<Name>,
): Promise<ImageJobAnswer<Name> | undefined> {
  if (typeof Worker !== 'function' || typeof OffscreenCanvas !== 'function') return undefined;
  const worker = new Worker(new URL('./imageWorker.ts', import.meta.url), { type: 'module' });
  try {
    return await new Promise((resolve) => {
      worker.onmessage = ({ data }: MessageEvent<ImageJobAnswer<Name>>) => resolve(data);
      worker.onerror = () => resolve(undefined);
      worker.postMessage({ name, input });
    });
  } finally {
    worker.terminate();
  }
}
