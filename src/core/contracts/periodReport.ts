import { z } from 'zod';
import { PopPhysicalType } from './enumerations.ts';
import { reachedPoint, uuid } from './fields.ts';

// Codes and states are named in the catalogue; one that it lacks shows as it is.
const codes = z.array(z.string());

export const MeasuredCable = z.object({
  cableId: uuid,
  cableName: z.string(),
  /** None when only its markers changed. */
  lengthMeters: z.number().nullable(),
});
export type MeasuredCable = z.infer<typeof MeasuredCable>;

const openAtCables = {
  cablesMissingLengthCount: z.number(),
  cablesMissingLength: z.array(z.object({ cableName: z.string() })),
  /** What else keeps the object from being completed, such as a label. */
  issueCodes: codes.optional(),
};

const notes = { photosAdded: z.number(), commentsAdded: z.number() };

export const ReportedKvz = z.object({
  id: uuid,
  number: z.string(),
  address: z.string(),
  status: z.string(),
  lastActivityAt: z.string(),
  doneInPeriod: z.object({
    checklistCompletedCodes: codes,
    cassettesUpdated: z.boolean(),
    installedCassettes: z.number(),
    plannedCassettes: z.number(),
    cablesMeasured: z.array(MeasuredCable),
    ...notes,
  }),
  remainingWork: z.object({
    isFullyCompleted: z.boolean(),
    checklistCompleted: z.number(),
    checklistTotal: z.number(),
    remainingChecklistItems: codes,
    remainingCassettes: z.number(),
    installedCassettes: z.number(),
    plannedCassettes: z.number(),
    ...openAtCables,
  }),
});
export type ReportedKvz = z.infer<typeof ReportedKvz>;

export const ReportedMuffe = z.object({
  id: uuid,
  designation: z.string(),
  address: z.string(),
  status: z.string(),
  lastActivityAt: z.string(),
  doneInPeriod: z.object({
    splicesCompletedInPeriod: z.number(),
    spliceDetailsInPeriod: z.array(
      z.object({
        sourceCable: z.string(),
        sourceTube: z.union([z.string(), z.number()]),
        /** Of the source's cable. */
        kvzId: reachedPoint,
        targetLabel: z.string(),
      }),
    ),
    checklistCompletedInPeriod: codes,
    installedCassettes: z.number().nullable(),
    cassettesUpdatedInPeriod: z.boolean(),
    cablesMeasuredInPeriod: z.array(MeasuredCable),
    ...notes,
  }),
  remainingWork: z.object({
    isFullyCompleted: z.boolean(),
    splicesRemaining: z.number(),
    splicesCompletedTotal: z.number(),
    splicesTotal: z.number(),
    remainingDirections: z.array(z.object({ directionLabel: z.string(), remainingSplices: z.number() })),
    /** With "CASSETTES_CHOICE" until it is known how many cassettes the closure takes. */
    remainingChecklistItems: codes,
    ...openAtCables,
  }),
});
export type ReportedMuffe = z.infer<typeof ReportedMuffe>;

export const ReportedPop = z.object({
  id: uuid,
  designation: z.string(),
  physicalType: PopPhysicalType,
  address: z.string(),
  lastActivityAt: z.string(),
  completedWorkOnly: z.object({
    installationCompletedInPeriod: z.boolean(),
    installationCompleted: z.boolean(),
    splicesCompletedInPeriod: z.number(),
    evsSpliceDetailsInPeriod: z.array(
      z.object({
        evsNumber: z.number().nullish(),
        cassetteNumber: z.number().nullish(),
        positionCode: z.string().nullish(),
        sourceCable: z.string(),
        sourceTube: z.union([z.string(), z.number()]),
      }),
    ),
    cablesMeasuredInPeriod: z.array(MeasuredCable),
    ...notes,
  }),
});
export type ReportedPop = z.infer<typeof ReportedPop>;

/** What was done in a project on certain days, and what is left now. */
export const PeriodReport = z.object({
  projectName: z.string().optional(),
  summary: z.object({
    activeKvzCount: z.number(),
    activeMuffeCount: z.number(),
    activePopCount: z.number(),
    totalSplicesDoneInPeriod: z.number(),
    totalCableMetersInPeriod: z.number(),
  }),
  kvz: z.array(ReportedKvz),
  muffen: z.array(ReportedMuffe),
  pops: z.array(ReportedPop),
});
export type PeriodReport = z.infer<typeof PeriodReport>;

export const ReportUploadInput = z.strictObject({
  dateFrom: z.string(),
  dateTo: z.string(),
  tz: z.string(),
});
export type ReportUploadInput = z.infer<typeof ReportUploadInput>;
