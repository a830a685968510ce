import { z } from 'zod';
import {
  flagOrFalse,
  maybe,
  maybeNull,
  numberOrZero,
  orNull,
  partOrEmpty,
  shownPageOf,
  stringOrEmpty,
} from './answerFields.ts';
import { CableOrigin, PositionCode } from './enumerations.ts';

const cable = partOrEmpty({
  cableDesignation: orNull(z.string()),
  lineIdentifier: stringOrEmpty,
  origin: CableOrigin.catch('UNKNOWN'),
  /** The cabinet and the POP that it reaches. */
  kvzId: orNull(z.string()),
  popId: maybeNull(z.string()),
});
const tube = { number: orNull(z.number()), rezizCount: numberOrZero, connection: cable };
const numbered = orNull(z.object({ number: z.number() }));
const maybeId = maybeNull(z.string());

/** One splice of an approved plan, as work to be done: onto another tube, or onto a position of an EVS. */
export const SpliceTask = z.object({
  /** Of the assignment. */
  id: z.string(),
  planId: maybe(z.string()),
  plan: partOrEmpty({
    id: stringOrEmpty,
    muffeId: maybeId,
    muffe: maybeNull(
      z.object({
        id: maybeId,
        designation: stringOrEmpty,
        schacht: partOrEmpty({ number: stringOrEmpty, address: stringOrEmpty }),
      }),
    ),
    pop: maybeNull(z.object({ designation: stringOrEmpty })),
  }),
  muffeId: maybeId,
  popId: maybeId,
  /** HOUSE_DROP leads straight into a house and is listed nowhere. */
  targetKind: maybeId,
  sourceTube: partOrEmpty(tube),
  /** None of a splice onto an EVS, as the three that follow are of one onto a tube. */
  targetTube: orNull(z.object(tube)),
  evs: numbered,
  cassette: numbered,
  position: orNull(z.object({ code: PositionCode })),
  progress: partOrEmpty({
    version: numberOrZero,
    completed: flagOrFalse,
    startedAt: orNull(z.string()),
    updatedAt: stringOrEmpty,
  }),
});
export type SpliceTask = z.infer<typeof SpliceTask>;
export const SpliceTaskPage = shownPageOf(SpliceTask).extend({
  /** Of all pages, as `total` is. */
  completed: numberOrZero,
  started: maybeNull(z.number()),
});
export type SpliceTaskPage = z.infer<typeof SpliceTaskPage>;
