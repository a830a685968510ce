import { z } from 'zod';
import { lazySchema } from './lazySchema.ts';
import { toPlainLine } from './toPlainText.ts';

/** A change counter: every write sends back the one it read, so that nobody overwrites what he hasn't seen. */
export const Version = lazySchema(() => z.int().min(0));
export type Version = z.infer<typeof Version>;

/** A body that only names the state it is based on: of a removal, or of work that begins. */
export const VersionInput = lazySchema(() => z.strictObject({ version: Version }));
export type VersionInput = z.infer<typeof VersionInput>;

export const uuid = z.guid();

/** The cabinet or the POP that a cable reaches, by which people call its tubes; absent where a server doesn't tell it. */
export const reachedPoint = lazySchema(() => uuid.nullish());

/** Somebody named beside a change: who ticked, wrote, confirmed. */
export const UserRef = lazySchema(() => z.object({ id: uuid, name: z.string() }));
export type UserRef = z.infer<typeof UserRef>;

/**
 * Lengths count UTF-16 units, as the server and every input field do. The library's own limits count code points and
 * would let through what the server then refuses.
 */
export function text(shortest: number, longest: number) {
  return z.string().refine(hasLength(shortest, longest));
}

export function trimmedText(shortest: number, longest: number) {
  return z.string().trim().refine(hasLength(shortest, longest));
}

/** A name, a number or an address: what reads the same is the same. */
export function lineText(shortest: number, longest: number) {
  return z.string().overwrite(toPlainLine).refine(hasLength(shortest, longest));
}

function hasLength(shortest: number, longest: number) {
  return ({ length }: string) => length >= shortest && length <= longest;
}

/** A note or a description in a request body. */
export const note = lazySchema(() => trimmedText(0, 4000).nullable());

export const latitude = lazySchema(() => z.number().min(-90).max(90));
export const longitude = lazySchema(() => z.number().min(-180).max(180));

/** The metre printed on a cable's sheath, to the micrometre. */
export const metreMarker = lazySchema(() =>
  z
    .number()
    .min(0)
    .max(1_000_000_000)
    .refine((marker) => Number(marker.toFixed(6)) === marker, 'Maximum six decimal places'),
);

/** A moment in UTC with its seconds; no offset. */
export const utcTimestamp = lazySchema(() => z.iso.datetime().regex(/:\d\d:\d\d(\.\d+)?Z$/));

/** One page of a list; `total` counts the whole list. */
export function pageOf<Item extends z.ZodType>(item: Item) {
  return listOf(item).extend({ page: z.number(), pageSize: z.number() });
}

/** A list that tells its items and their whole number, but not which page this is. */
export function listOf<Item extends z.ZodType>(item: Item) {
  return z.object({ items: z.array(item), total: z.number() });
}

export function hasBothOrNoCoordinates(place: { latitude: number | null; longitude: number | null }) {
  return (place.latitude === null) === (place.longitude === null);
}

/** Whether a change body says anything beside the version it is based on. */
export function hasChange(body: { version: Version }) {
  return Object.values(body).filter((value) => value !== undefined).length > 1;
}
