import { z } from 'zod';
import { looseOptional, stringOrEmpty } from './answerFields.ts';
import { ENTITY_KINDS } from './enumerations.ts';
import { listOf, uuid } from './fields.ts';

/** The kinds of objects that users can search for in order to select one. */
export const SEARCHED_KINDS = [...ENTITY_KINDS, 'EvsCassette', 'EvsPosition'] as const;
export type SearchedKind = (typeof SEARCHED_KINDS)[number];

export const FoundObject = z.object({ id: uuid, label: z.string() });
export type FoundObject = z.infer<typeof FoundObject>;

/** `selected` is the object that was requested by its id. It needn't match the search. */
export const FoundObjectPage = listOf(FoundObject).extend({ selected: FoundObject.nullish() });
export type FoundObjectPage = z.infer<typeof FoundObjectPage>;

/** A region on a page of a document that an object was taken from. */
export const ObjectSource = z.object({
  id: uuid,
  documentId: uuid,
  pageNumber: z.number(),
  title: z.string(),
  documentVersion: stringOrEmpty,
  note: z.string().nullable(),
  isCurrent: z.boolean(),
});
export type ObjectSource = z.infer<typeof ObjectSource>;

export const ObjectSources = z.object({
  regions: z.array(ObjectSource),
  total: z.number(),
});
export type ObjectSources = z.infer<typeof ObjectSources>;

/** Sources by object id. */
export const ObjectSourcesAnswer = z.object({ items: z.record(z.string(), looseOptional(ObjectSources)) });
