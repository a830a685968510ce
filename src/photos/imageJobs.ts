import type { PictureSize } from './layOutPhoto.ts';
import { makePreview } from './makePreview.ts';
import { preparePicture } from './preparePicture.ts';

interface ImageJobTypes {
  readonly preparePicture: typeof preparePicture;
  readonly makePreview: typeof makePreview;
}
export type ImageJobName = keyof ImageJobTypes;
export type ImageJobInput<Name extends ImageJobName> = Parameters<ImageJobTypes[Name]>[0];
export type ImageJobOutput<Name extends ImageJobName> = Awaited<ReturnType<ImageJobTypes[Name]>>;

/** The jobs that `runImageJob` can run, in a worker or in the page. */
export const imageJobs: {
  readonly [Name in ImageJobName]: (input: ImageJobInput<Name>) => Promise<ImageJobOutput<Name>>;
} = { preparePicture, makePreview };

export type ImageJobAnswer<Name extends ImageJobName> =
  { readonly output: ImageJobOutput<Name> } | { readonly failure: string; readonly size?: PictureSize };
