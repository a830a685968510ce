import { z } from 'zod';
import { anyCode } from './answerFields.ts';
import type { Explanation } from './Explanation.ts';
import { type ConstructionStatus, KvzChecklistCode, type KvzIssueCode } from './enumerations.ts';
import {
  coordinatesExplanation,
  hasBothOrNoCoordinates,
  latitude,
  lineText,
  listOf,
  longitude,
  pageOf,
  trimmedText,
  uuid,
  Version,
} from './fields.ts';

/** A street cabinet. Each group of its fields has its own version. */
export const Kvz = z.object({
  id: uuid,
  projectId: uuid,
  number: z.string(),
  address: z.string(),
  latitude: z.number().nullable(),
  longitude: z.number().nullable(),
  plannedCassettes: z.number(),
  installedCassettes: z.number(),
  /** In metres. */
  cableLength: z.number().nullable(),
  cableLabelInstalled: z.boolean(),
  status: anyCode<ConstructionStatus>(),
  workCompleted: z.boolean(),
  /** In percent. */
  workProgress: z.number(),
  hasOpenIssues: z.boolean(),
  /** Version of the number, address and coordinates. */
  version: Version,
  cassetteVersion: Version,
  lengthVersion: Version,
  labelVersion: Version,
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type Kvz = z.infer<typeof Kvz>;

export const KvzPage = pageOf(Kvz);
export type KvzPage = z.infer<typeof KvzPage>;

const person = z.object({ id: z.string(), name: z.string() });

export const KvzChecklistItem = z.object({
  id: z.string(),
  completed: z.boolean(),
  completedAt: z.string().nullable(),
  updatedAt: z.string(),
  version: Version,
  updatedBy: person.nullable(),
  item: z.object({ id: z.string(), code: anyCode<KvzChecklistCode>(), translationKey: z.string() }),
});
export type KvzChecklistItem = z.infer<typeof KvzChecklistItem>;

export const KvzIssue = z.object({ id: z.string(), code: anyCode<KvzIssueCode>(), active: z.boolean() });
export type KvzIssue = z.infer<typeof KvzIssue>;

export const KvzDetail = Kvz.extend({ checklist: z.array(KvzChecklistItem), issues: z.array(KvzIssue) });
export type KvzDetail = z.infer<typeof KvzDetail>;

export const KvzComment = z.object({
  id: z.string(),
  text: z.string(),
  version: Version,
  createdAt: z.string(),
  updatedAt: z.string(),
  author: person,
  /** Null for a comment on the whole cabinet. */
  item: z.object({ code: anyCode<KvzChecklistCode>() }).nullable(),
});
export type KvzComment = z.infer<typeof KvzComment>;

export const KvzCommentPage = listOf(KvzComment);
export type KvzCommentPage = z.infer<typeof KvzCommentPage>;

/** The fields that cabinets and manholes share. */
export const placeInput = z.strictObject({
  number: lineText(1, 100),
  address: lineText(1, 500),
  latitude: latitude.nullable().default(null),
  longitude: longitude.nullable().default(null),
});
const kvzCoordinates = {
  message: 'Coordinates must be supplied together',
  params: coordinatesExplanation,
};

export const KvzInput = placeInput.refine(hasBothOrNoCoordinates, kvzCoordinates);
export type KvzInput = z.infer<typeof KvzInput>;

export const KvzUpdateInput = placeInput
  .extend({ version: Version })
  .refine(hasBothOrNoCoordinates, kvzCoordinates);
export type KvzUpdateInput = z.infer<typeof KvzUpdateInput>;

const cassetteCount = z.int().min(0).max(10_000);

export const KvzCassettesInput = z
  .strictObject({ plannedCassettes: cassetteCount, installedCassettes: cassetteCount, version: Version })
  .refine((input) => input.installedCassettes <= input.plannedCassettes, {
    message: 'Installed must not exceed planned',
    params: {
      text: 'errors.CASSETTES_EXCEED_PLAN',
      fields: ['plannedCassettes', 'installedCassettes'],
    } satisfies Explanation,
  });
export type KvzCassettesInput = z.infer<typeof KvzCassettesInput>;

export const KvzCableLengthInput = z.strictObject({
  cableLength: z.number().min(0).max(10_000_000).nullable(),
  version: Version,
});
export type KvzCableLengthInput = z.infer<typeof KvzCableLengthInput>;

export const KvzLabelInput = z.strictObject({ cableLabelInstalled: z.boolean(), version: Version });
export type KvzLabelInput = z.infer<typeof KvzLabelInput>;

/** For an item of a cabinet or a closure. */
export const ChecklistItemInput = z.strictObject({ completed: z.boolean(), version: Version });
export type ChecklistItemInput = z.infer<typeof ChecklistItemInput>;

export const KvzCommentInput = z.strictObject({
  text: trimmedText(1, 4000),
  itemCode: KvzChecklistCode.nullable().default(null),
});
export type KvzCommentInput = z.infer<typeof KvzCommentInput>;

/** For a comment on a cabinet or a closure. */
export const CommentEditInput = z.strictObject({ text: trimmedText(1, 4000), version: Version });
export type CommentEditInput = z.infer<typeof CommentEditInput>;
