import { z } from 'zod';
import { CableOrigin, PositionCode } from './enumerations.ts';
import { pageOf, uuid, Version } from './fields.ts';

const cable = z.object({
  cableDesignation: z.string().nullable(),
  lineIdentifier: z.string(),
  origin: CableOrigin,
  /** The cabinet that it reaches. */
  kvzId: uuid.nullable(),
});
const tube = z.object({ number: z.number(), rezizCount: z.number(), connection: cable });
const numbered = z.object({ number: z.number() });

/** One splice of an approved plan, as work to be done: onto another tube, or onto a position of an EVS. */
export const SpliceTask = z.object({
  /** Of the assignment. */
  id: uuid,
  planId: uuid.optional(),
  plan: z.object({
    id: uuid,
    muffe: z
      .object({ designation: z.string(), schacht: z.object({ number: z.string(), address: z.string() }) })
      .nullish(),
    pop: z.object({ designation: z.string() }).nullish(),
  }),
  muffeId: uuid.nullish(),
  popId: uuid.nullish(),
  /** HOUSE_DROP leads straight into a house and is listed nowhere. */
  targetKind: z.string().nullish(),
  sourceTube: tube,
  targetTube: tube.nullable(),
  evs: numbered.nullable(),
  cassette: numbered.nullable(),
  position: z.object({ code: PositionCode }).nullable(),
  progress: z.object({
    version: Version,
    completed: z.boolean(),
    startedAt: z.string().nullable(),
    updatedAt: z.string(),
  }),
});
export type SpliceTask = z.infer<typeof SpliceTask>;
export const SpliceTaskPage = pageOf(SpliceTask).extend({
  /** Of all pages, as `total` is. */
  completed: z.number(),
  started: z.number().nullish(),
});
export type SpliceTaskPage = z.infer<typeof SpliceTaskPage>;
