import { z } from 'zod';
import {
  flagOrFalse,
  looseNullable,
  looseNullish,
  looseOptional,
  numberOrZero,
  partOrEmpty,
  shownPageOf,
  stringOrEmpty,
} from './answerFields.ts';
import { CableOrigin, PositionCode } from './enumerations.ts';

const cable = partOrEmpty({
  cableDesignation: looseNullable(z.string()),
  lineIdentifier: stringOrEmpty,
  origin: CableOrigin.catch('UNKNOWN'),
  /** The cabinet and the POP that it reaches. */
  kvzId: looseNullable(z.string()),
  popId: looseNullish(z.string()),
});
const tube = { number: looseNullable(z.number()), rezizCount: numberOrZero, connection: cable };
const numbered = looseNullable(z.object({ number: z.number() }));
const maybeId = looseNullish(z.string());

/** One splice of an approved plan, as work to be done: onto another tube, or onto a position of an EVS. */
export const SpliceTask = z.object({
  /** Of the assignment. */
  id: z.string(),
  planId: looseOptional(z.string()),
  plan: partOrEmpty({
    id: stringOrEmpty,
    muffeId: maybeId,
    muffe: looseNullish(
      z.object({
        id: maybeId,
        designation: stringOrEmpty,
        schacht: partOrEmpty({ number: stringOrEmpty, address: stringOrEmpty }),
      }),
    ),
    pop: looseNullish(z.object({ designation: stringOrEmpty })),
  }),
  muffeId: maybeId,
  popId: maybeId,
  /** HOUSE_DROP leads straight into a house and is listed nowhere. */
  targetKind: maybeId,
  sourceTube: partOrEmpty(tube),
  /** None of a splice onto an EVS, as the three that follow are of one onto a tube. */
  targetTube: looseNullable(z.object(tube)),
  evs: numbered,
  cassette: numbered,
  position: looseNullable(z.object({ code: PositionCode })),
  progress: partOrEmpty({
    version: numberOrZero,
    completed: flagOrFalse,
    startedAt: looseNullable(z.string()),
    updatedAt: stringOrEmpty,
  }),
});
export type SpliceTask = z.infer<typeof SpliceTask>;
export const SpliceTaskPage = shownPageOf(SpliceTask).extend({
  /** Of all pages, as `total` is. */
  completed: numberOrZero,
  started: looseNullish(z.number()),
});
export type SpliceTaskPage = z.infer<typeof SpliceTaskPage>;
