import { z } from 'zod';
import { lazySchema } from './lazySchema.ts';
import type { OfflinePackage } from './offlinePackage.ts';
import { tryAnswer } from './readAnswer.ts';

const identified = lazySchema(() => z.object({ id: z.string() }));
const identifiedRecords = lazySchema(() => z.array(identified).nullish());
const storablePackage = lazySchema(() =>
  z.object({
    schemaVersion: z.literal(1),
    user: identified,
    project: identified,
    objects: identifiedRecords,
    snapshots: identifiedRecords,
    cables: identifiedRecords,
    comments: identifiedRecords,
    progress: z.object({}).nullish(),
    issuedAt: z.iso.datetime({ offset: true }),
    expiresAt: z.iso.datetime({ offset: true }),
    objectCount: z.number(),
    bytes: z.number(),
  }),
);

/**
 * Whether an answer is a package that can be stored and merged. The other fields aren't checked here, since one
 * malformed label must not cost a crew the whole project.
 */
export function isOfflinePackage(answer: unknown): answer is OfflinePackage {
  return tryAnswer(storablePackage, answer).success;
}
