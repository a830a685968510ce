import { z } from 'zod';

/** The Android package that the server calls the newest. */
export const AndroidOffer = z.object({
  versionCode: z.int(),
  versionName: z.string().trim().min(1),
  apkUrl: z.string().startsWith('https://'),
  /** It can't be put off. */
  forceUpdate: z.unknown().optional().transform(Boolean),
  releaseNotes: z.string().catch(''),
});
export type AndroidOffer = z.infer<typeof AndroidOffer>;
