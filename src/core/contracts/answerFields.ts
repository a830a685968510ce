import { z } from 'zod';
import { tryAnswer } from './readAnswer.ts';

/**
 * Members of an answer that is shown as it comes. The service leaves out what is empty, or sends null for it, and it may
 * name codes that this version doesn't know yet: none of that takes an answer away. What is left out is empty.
 */

export const stringOrEmpty = z
  .string()
  .catch(({ value }) => (typeof value === 'number' ? String(value) : ''));

/** What something is called in lists and headings. */
export const shownName = z.string().min(1).catch('—');

export const numberOrZero = z.number().catch(({ input }) => setRight(z.number(), input) ?? 0);

/** Whatever it is: it is only shown, or stays as it came. */
export const anything = z.unknown().optional();

export const flagOrFalse = z.boolean().catch(false);

/** What a record can do without; null says the same as nothing. */
export function looseOptional<Type extends z.ZodType>(type: Type) {
  return z
    .preprocess((value) => value ?? undefined, type.optional())
    .catch(({ input }) => setRight(type, input));
}

/** What a record says is unknown by null. */
export function looseNullable<Type extends z.ZodType>(type: Type) {
  return type.nullable().catch(({ input }) => setRight(type, input) ?? null);
}

/** What a record leaves out, or says is unknown by null. */
export function looseNullish<Type extends z.ZodType>(type: Type) {
  return type.nullish().catch(({ input }) => setRight(type, input) ?? null);
}

/** Only what is there can be read another way: to try that with each missing member of a long list would take its time. */
function setRight<Type extends z.ZodType>(type: Type, input: unknown): z.output<Type> | undefined {
  return input === null || input === undefined ? undefined : tryAnswer(type, input).data;
}

export function listOrEmpty<Item extends z.ZodType>(item: Item): z.ZodType<readonly z.output<Item>[]> {
  return z.preprocess((items) => items ?? [], z.array(item));
}

/** A list within a record that is worth more than any of its rows: one that can't be read is left out. */
export function readableRows<Row extends z.ZodType>(row: Row) {
  return z.array(looseOptional(row)).transform((rows) => rows.filter((found) => found !== undefined));
}

/** A record within another one, with all that it can do without. */
export function partOrEmpty<Shape extends z.ZodRawShape>(shape: Shape) {
  return z.preprocess((part) => part ?? {}, z.object(shape));
}

/** A code that is only shown: one that this version doesn't know yet shows as it is. */
export function anyCode<Known extends string>() {
  return z.custom<Known>((code) => typeof code === 'string');
}

/** A page of a list: what lacks its items is no answer to the question. */
export function shownPageOf<Item extends z.ZodType>(item: Item) {
  return z.object({ items: z.array(item), total: numberOrZero });
}
