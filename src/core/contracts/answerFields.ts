import { z } from 'zod';
import { tryAnswer } from './readAnswer.ts';

/*
 * Fields of answers that are only displayed. The server omits empty values or sends null for them, and may send
 * codes that this version doesn't know yet. None of this makes an answer invalid: missing values are read as empty.
 */

export const stringOrEmpty = z
  .string()
  .catch(({ value }) => (typeof value === 'number' ? String(value) : ''));

/** A name to display in lists and headings. A missing name becomes a dash. */
export const shownName = z.string().min(1).catch('—');

export const numberOrZero = z.number().catch(({ input }) => setRight(z.number(), input) ?? 0);

/** Any value: it is only displayed, or sent back unchanged. */
export const anything = z.unknown().optional();

export const flagOrFalse = z.boolean().catch(false);

/** An optional field. Null counts as missing, and so does a malformed value that can't be corrected. */
export function looseOptional<Type extends z.ZodType>(type: Type) {
  return z
    .preprocess((value) => value ?? undefined, type.optional())
    .catch(({ input }) => setRight(type, input));
}

/** A field with null for "unknown". Missing values, and malformed ones that can't be corrected, become null. */
export function looseNullable<Type extends z.ZodType>(type: Type) {
  return type.nullable().catch(({ input }) => setRight(type, input) ?? null);
}

/** A field that may be null or missing. A malformed value that can't be corrected becomes null. */
export function looseNullish<Type extends z.ZodType>(type: Type) {
  return type.nullish().catch(({ input }) => setRight(type, input) ?? null);
}

/**
 * Tries to correct a malformed value. Missing values are skipped: trying each of them in a long list would be slow.
 */
function setRight<Type extends z.ZodType>(type: Type, input: unknown): z.output<Type> | undefined {
  return input === null || input === undefined ? undefined : tryAnswer(type, input).data;
}

export function listOrEmpty<Item extends z.ZodType>(item: Item): z.ZodType<readonly z.output<Item>[]> {
  return z.preprocess((items) => items ?? [], z.array(item));
}

/** A list within a record. Malformed rows are skipped, since the record is useful without them. */
export function readableRows<Row extends z.ZodType>(row: Row) {
  return z.array(looseOptional(row)).transform((rows) => rows.filter((found) => found !== undefined));
}

/** A nested record. If it is missing, each of its fields counts as missing. */
export function partOrEmpty<Shape extends z.ZodRawShape>(shape: Shape) {
  return z.preprocess((part) => part ?? {}, z.object(shape));
}

/**
 * A code from the server. This version may not know it yet, although its type says so: screens show an unknown code as
 * it is, and allow nothing by it. A table with an entry for each known code may return undefined for it.
 */
export function anyCode<Known extends string>() {
  return z.custom<Known>((code) => typeof code === 'string');
}

/** A page of a list to display. An answer without `items` is invalid. */
export function shownPageOf<Item extends z.ZodType>(item: Item) {
  return z.object({ items: z.array(item), total: numberOrZero });
}
