import { z } from 'zod';
import type { Explanation } from './Explanation.ts';
import { lazySchema } from './lazySchema.ts';
import { toPlainLine } from './toPlainText.ts';

/**
 * Incremented by every change. A write sends the version that it is based on, so that the server can refuse stale
 * writes.
 */
export const Version = lazySchema(() => z.int().min(0));
export type Version = z.infer<typeof Version>;

/** Body of a request that only needs the version it is based on, such as removing a record or starting a splice. */
export const VersionInput = lazySchema(() => z.strictObject({ version: Version }));
export type VersionInput = z.infer<typeof VersionInput>;

export const uuid = z.guid();

/**
 * The cabinet or POP that a cable reaches. It decides whether tubes are called HK-Bd or Bd. Missing if the server
 * doesn't send it.
 */
export const reachedPoint = lazySchema(() => uuid.nullish());

/** The user who made a change, such as checking an item or writing a comment. */
export const UserRef = lazySchema(() => z.object({ id: uuid, name: z.string() }));
export type UserRef = z.infer<typeof UserRef>;

/**
 * Lengths count UTF-16 code units, like the server and input fields. Zod's own limits count code points, so they
 * would accept texts that the server refuses.
 */
export function text(shortest: number, longest: number) {
  return z.string().refine(hasLength(shortest, longest));
}

export function trimmedText(shortest: number, longest: number, params?: Explanation) {
  return z.string().trim().refine(hasLength(shortest, longest), { params });
}

/** A name, a number or an address. It is normalized, so that texts that look the same are equal. */
export function lineText(shortest: number, longest: number) {
  return z.string().overwrite(toPlainLine).refine(hasLength(shortest, longest));
}

function hasLength(shortest: number, longest: number) {
  return ({ length }: string) => length >= shortest && length <= longest;
}

/** The reason that a user gives for a decision or a change. */
export const reason = lazySchema(() => trimmedText(3, 4000, { text: 'planning.reasonShort' }));

/** A note or a description in a request body. */
export const note = lazySchema(() => trimmedText(0, 4000).nullable());

export const latitude = lazySchema(() => z.number().min(-90).max(90));
export const longitude = lazySchema(() => z.number().min(-180).max(180));

/** The metre value printed on a cable's sheath, with at most six decimal places. */
export const metreMarker = lazySchema(() =>
  z
    .number()
    .min(0)
    .max(1_000_000_000)
    .refine((marker) => Number(marker.toFixed(6)) === marker, 'Maximum six decimal places'),
);

/** An ISO 8601 time in UTC (ending in "Z") that includes seconds. */
export const utcTimestamp = lazySchema(() => z.iso.datetime().regex(/:\d\d:\d\d(\.\d+)?Z$/));

/** One page of a list. `total` is the length of the whole list. */
export function pageOf<Item extends z.ZodType>(item: Item) {
  return listOf(item).extend({ page: z.number(), pageSize: z.number() });
}

/** A list with its total length, but without a page number. */
export function listOf<Item extends z.ZodType>(item: Item) {
  return z.object({ items: z.array(item), total: z.number() });
}

export function hasBothOrNoCoordinates(place: { latitude: number | null; longitude: number | null }) {
  return (place.latitude === null) === (place.longitude === null);
}

export const coordinatesExplanation: Explanation = {
  text: 'errors.COORDINATES_INCOMPLETE',
  fields: ['latitude', 'longitude'],
};

/** Whether the body of a change contains anything besides the version that it is based on. */
export function hasChange(body: { version: Version }) {
  return Object.values(body).filter((value) => value !== undefined).length > 1;
}
