import { z } from 'zod';
import {
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseNullish,
  looseOptional,
  numberOrZero,
  partOrEmpty,
  stringOrEmpty,
} from './answerFields.ts';
import { reachedPoint, uuid } from './fields.ts';

// Codes and statuses are translated for display. Those without a translation are shown as they are.
const codes = listOrEmpty(z.string());
const tubeNumber = z.union([z.string(), z.number()]).catch('?');

export const MeasuredCable = z.object({
  cableId: stringOrEmpty,
  cableName: stringOrEmpty,
  /** Null if markers were changed, but the cable's length isn't known. */
  lengthMeters: looseNullable(z.number()),
});
export type MeasuredCable = z.infer<typeof MeasuredCable>;

const openAtCables = {
  cablesMissingLengthCount: numberOrZero,
  cablesMissingLength: listOrEmpty(z.object({ cableName: stringOrEmpty })),
  /** Codes of other issues that keep the object from being completed, such as a missing label. */
  issueCodes: looseOptional(z.array(z.string())),
};

const notes = { photosAdded: numberOrZero, commentsAdded: numberOrZero };

export const ReportedKvz = z.object({
  id: uuid,
  number: stringOrEmpty,
  address: stringOrEmpty,
  status: stringOrEmpty,
  lastActivityAt: stringOrEmpty,
  doneInPeriod: partOrEmpty({
    checklistCompletedCodes: codes,
    cassettesUpdated: flagOrFalse,
    installedCassettes: numberOrZero,
    plannedCassettes: numberOrZero,
    cablesMeasured: listOrEmpty(MeasuredCable),
    ...notes,
  }),
  remainingWork: partOrEmpty({
    isFullyCompleted: flagOrFalse,
    checklistCompleted: numberOrZero,
    checklistTotal: numberOrZero,
    remainingChecklistItems: codes,
    remainingCassettes: numberOrZero,
    installedCassettes: numberOrZero,
    plannedCassettes: numberOrZero,
    ...openAtCables,
  }),
});
export type ReportedKvz = z.infer<typeof ReportedKvz>;

export const ReportedMuffe = z.object({
  id: uuid,
  designation: stringOrEmpty,
  address: stringOrEmpty,
  status: stringOrEmpty,
  lastActivityAt: stringOrEmpty,
  doneInPeriod: partOrEmpty({
    splicesCompletedInPeriod: numberOrZero,
    spliceDetailsInPeriod: listOrEmpty(
      z.object({
        sourceCable: stringOrEmpty,
        sourceTube: tubeNumber,
        /** The cabinet that the source cable reaches. */
        kvzId: reachedPoint,
        targetLabel: stringOrEmpty,
      }),
    ),
    checklistCompletedInPeriod: codes,
    installedCassettes: looseNullable(z.number()),
    cassettesUpdatedInPeriod: flagOrFalse,
    cablesMeasuredInPeriod: listOrEmpty(MeasuredCable),
    ...notes,
  }),
  remainingWork: partOrEmpty({
    isFullyCompleted: flagOrFalse,
    splicesRemaining: numberOrZero,
    splicesCompletedTotal: numberOrZero,
    splicesTotal: numberOrZero,
    remainingDirections: listOrEmpty(
      z.object({ directionLabel: stringOrEmpty, remainingSplices: numberOrZero }),
    ),
    /** Contains "CASSETTES_CHOICE" until the closure's size (6 or 12 cassettes) has been chosen. */
    remainingChecklistItems: codes,
    ...openAtCables,
  }),
});
export type ReportedMuffe = z.infer<typeof ReportedMuffe>;

export const ReportedPop = z.object({
  id: uuid,
  designation: stringOrEmpty,
  physicalType: stringOrEmpty,
  address: stringOrEmpty,
  lastActivityAt: stringOrEmpty,
  completedWorkOnly: partOrEmpty({
    installationCompletedInPeriod: flagOrFalse,
    installationCompleted: flagOrFalse,
    splicesCompletedInPeriod: numberOrZero,
    evsSpliceDetailsInPeriod: listOrEmpty(
      z.object({
        evsNumber: looseNullish(z.number()),
        cassetteNumber: looseNullish(z.number()),
        positionCode: looseNullish(z.string()),
        sourceCable: stringOrEmpty,
        sourceTube: tubeNumber,
      }),
    ),
    cablesMeasuredInPeriod: listOrEmpty(MeasuredCable),
    ...notes,
  }),
});
export type ReportedPop = z.infer<typeof ReportedPop>;

/** The work done in a project within a period, and the work that remains now. */
export const PeriodReport = z.object({
  projectName: looseOptional(z.string()),
  summary: partOrEmpty({
    activeKvzCount: numberOrZero,
    activeMuffeCount: numberOrZero,
    activePopCount: numberOrZero,
    totalSplicesDoneInPeriod: numberOrZero,
    totalCableMetersInPeriod: numberOrZero,
  }),
  kvz: listOrEmpty(ReportedKvz),
  muffen: listOrEmpty(ReportedMuffe),
  pops: listOrEmpty(ReportedPop),
});
export type PeriodReport = z.infer<typeof PeriodReport>;

export const ReportUploadInput = z.strictObject({
  dateFrom: z.string(),
  dateTo: z.string(),
  tz: z.string(),
});
export type ReportUploadInput = z.infer<typeof ReportUploadInput>;
