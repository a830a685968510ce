import { type ImageJobAnswer, type ImageJobInput, type ImageJobName, imageJobs } from './imageJobs.ts';
import { PictureSizeError } from './PictureSizeError.ts';

addEventListener('message', async ({ data }: MessageEvent<ImageJobRequest>) => {
  postMessage(await answer(data.name, data.input));
});

export interface ImageJobRequest<Name extends ImageJobName = ImageJobName> {
  readonly name: Name;
  readonly input: ImageJobInput<Name>;
}

async function answer<Name extends ImageJobName>(
  name: Name,
  input: ImageJobInput<Name>,
): Promise<ImageJobAnswer<Name>> {
  try {
    return { output: await imageJobs[name](input) };
  } catch (error) {
    if (error instanceof PictureSizeError) return { failure: error.message, size: error.size };
    return { failure: error instanceof Error ? error.message : String(error) };
  }
}
