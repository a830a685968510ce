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
  /** The cabinet and the POP that the cable reaches. */
  kvzId: looseNullable(z.string()),
  popId: looseNullish(z.string()),
});
const tube = { number: looseNullable(z.number()), rezizCount: numberOrZero, connection: cable };
const numbered = looseNullable(z.object({ number: z.number() }));
const maybeId = looseNullish(z.string());

/** A splice of an approved plan as a task: onto another tube, or onto an EVS position. */
export const SpliceTask = z.object({
  /** Id of the splice assignment. */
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
  /** `HOUSE_DROP` means that the tube leads directly to a house. Lists don't show such tasks. */
  targetKind: maybeId,
  sourceTube: partOrEmpty(tube),
  /** Null for a splice onto an EVS position. For a splice onto a tube, the next three fields are null instead. */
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
  /** Counts the tasks of all pages, like `total`. */
  completed: numberOrZero,
  started: looseNullish(z.number()),
});
export type SpliceTaskPage = z.infer<typeof SpliceTaskPage>;
