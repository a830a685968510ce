import { z } from 'zod';
import { anyCode } from './answerFields.ts';
import { CableConnection } from './cables.ts';
import type { PopPhysicalType, PopSpliceStatus } from './enumerations.ts';
import { lineText, listOf, note, trimmedText, UserRef, uuid, Version } from './fields.ts';

/** A point of presence. */
export const Pop = z.object({
  id: uuid,
  projectId: uuid,
  designation: z.string(),
  physicalType: anyCode<PopPhysicalType>().default('POP'),
  address: z.string().nullable(),
  note: z.string().nullable(),
  version: z.number(),
  activeSplicePlanId: uuid.nullable(),
});
export type Pop = z.infer<typeof Pop>;

/** A cable at the POP, with the number of its tubes by use. */
export const PopCableSummary = z.object({
  connectionId: uuid,
  cable: CableConnection,
  assigned: z.number(),
  completed: z.number(),
  reserved: z.number(),
  unallocated: z.number(),
});
export type PopCableSummary = z.infer<typeof PopCableSummary>;

export const PopDetail = Pop.extend({
  /** Whether the plan still matches the network. If not, it must be completed or reviewed. */
  topologyFresh: z.boolean(),
  planComplete: z.boolean(),
  executionComplete: z.boolean(),
  required: z.number(),
  completed: z.number(),
  cableCount: z.number(),
  /** Number of cables at the POP that the active plan doesn't contain yet. */
  missingCables: z.number(),
  spliceComplete: z.boolean(),
  spliceStatus: anyCode<PopSpliceStatus>(),
  cables: z.array(PopCableSummary),
});
export type PopDetail = z.infer<typeof PopDetail>;

/** A splice unit of a POP. */
export const Evs = z.object({
  id: uuid,
  projectId: uuid,
  popId: uuid,
  number: z.number(),
  note: z.string().nullable(),
  version: z.number(),
});
export type Evs = z.infer<typeof Evs>;

/** An EVS in the list of a whole project. */
export const ListedEvs = Evs.pick({ id: true, number: true, popId: true }).extend({
  pop: z.object({ designation: z.string() }),
});
export type ListedEvs = z.infer<typeof ListedEvs>;

export const PopInput = z.strictObject({
  designation: lineText(1, 200),
  address: lineText(0, 500).nullable().default(null),
  note: note.default(null),
});
export type PopInput = z.infer<typeof PopInput>;

export const PopUpdateInput = PopInput.extend({ version: Version });
export type PopUpdateInput = z.infer<typeof PopUpdateInput>;

/** The server creates the EVS with its three cassettes. */
export const EvsInput = z.strictObject({ number: z.int().min(1).max(1_000_000), note: note.default(null) });
export type EvsInput = z.infer<typeof EvsInput>;

export const EvsUpdateInput = EvsInput.extend({ version: Version });
export type EvsUpdateInput = z.infer<typeof EvsUpdateInput>;

/** A comment on the POP or on one of its splices. */
export const PopComment = z.object({
  id: uuid,
  text: z.string(),
  assignmentId: uuid.nullable(),
  version: Version,
  createdAt: z.string(),
  author: UserRef,
});
export type PopComment = z.infer<typeof PopComment>;
export const PopCommentPage = listOf(PopComment);

export const PopCommentInput = z.strictObject({
  text: trimmedText(1, 4000),
  assignmentId: uuid.nullable().default(null),
});
export type PopCommentInput = z.infer<typeof PopCommentInput>;
