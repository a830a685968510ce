import { z } from 'zod';

/** The newest Android package, according to the server. */
export const AndroidOffer = z.object({
  versionCode: z.int(),
  versionName: z.string().trim().min(1),
  apkUrl: z.string().startsWith('https://'),
  /** Whether the user can't postpone the update. */
  forceUpdate: z.unknown().optional().transform(Boolean),
  releaseNotes: z.string().catch(''),
});
export type AndroidOffer = z.infer<typeof AndroidOffer>;
