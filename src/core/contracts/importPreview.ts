import { z } from 'zod';
import {
  anyCode,
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseNullish,
  looseOptional,
  numberOrZero,
  partOrEmpty,
  shownName,
  stringOrEmpty,
} from './answerFields.ts';
import type { ColorCode, ConnectionType } from './enumerations.ts';
import {
  ImportPhysicalType,
  type MuffeRole,
  ReserveStatus,
  type RezizRangeInCassette,
} from './importModel.ts';
import { shownRectangle } from './sourceRegions.ts';

/*
 * The project of an import as the screens show it: its records, with values that the server computes for display.
 */

const color = looseNullable(anyCode<ColorCode>());
const label = looseNullable(z.string());
const role = anyCode<MuffeRole>().catch('BRANCHING');

/** A region on a page of the source PDF, in points unless `unit` says otherwise. */
export const ShownRegion = z.object({
  ...shownRectangle,
  unit: z.enum(['PDF_PT', 'NORMALIZED']).catch('PDF_PT'),
});

/** The place of a record in the source PDF. Missing or null if the source is a workbook. */
const pageSource = {
  sourcePage: looseNullish(z.number()),
  sourceRegion: looseNullish(ShownRegion),
};
const PageSource = z.object(pageSource);
export type PageSource = Readonly<z.infer<typeof PageSource>>;

export const PreviewPop = z.object({
  key: stringOrEmpty,
  designation: stringOrEmpty,
  physicalType: ImportPhysicalType.catch('POP'),
  address: stringOrEmpty,
  recognitionStatus: z
    .enum(['SOURCE_IDENTIFIED', 'AUTO_CREATED_REVIEW_REQUIRED', 'ADMIN_CONFIRMED'])
    .catch('SOURCE_IDENTIFIED'),
});
export type PreviewPop = Readonly<z.infer<typeof PreviewPop>>;

export const PreviewKvz = z.object({
  key: stringOrEmpty,
  number: shownName,
  address: stringOrEmpty,
  plannedCassettes: numberOrZero,
  incomingCableKey: stringOrEmpty,
  isDirectFromPop: flagOrFalse,
  incomingCableDesignation: shownName,
  incomingCableColor: color,
  incomingDuctSpec: label,
  ...pageSource,
});
export type PreviewKvz = Readonly<z.infer<typeof PreviewKvz>>;

export const PreviewMuffe = z.object({
  key: stringOrEmpty,
  schachtNumber: shownName,
  designation: shownName,
  role,
  schachtAddress: stringOrEmpty,
  cableDesignations: listOrEmpty(stringOrEmpty),
});
export type PreviewMuffe = Readonly<z.infer<typeof PreviewMuffe>>;

export const PreviewSlot = z.object({
  cassetteNumber: numberOrZero,
  positionCode: stringOrEmpty,
  rezizRangeInCassette: anyCode<RezizRangeInCassette>().catch('1–12'),
  occupied: flagOrFalse,
  /** The following fields are only set for an occupied position. */
  cableDesignation: looseOptional(z.string()),
  tubeNumber: looseOptional(z.number()),
  isReserveDownstream: looseOptional(z.boolean()),
  downstreamLabel: looseNullish(z.string()),
});
export type PreviewSlot = Readonly<z.infer<typeof PreviewSlot>>;

export const PreviewEvsUnit = z.object({
  key: stringOrEmpty,
  popKey: stringOrEmpty,
  number: numberOrZero,
  cableHints: listOrEmpty(stringOrEmpty),
  popDesignation: shownName,
  occupiedCount: numberOrZero,
  freeCount: numberOrZero,
  totalPositions: numberOrZero,
  slots: listOrEmpty(PreviewSlot),
});
export type PreviewEvsUnit = Readonly<z.infer<typeof PreviewEvsUnit>>;

const cableEnd = partOrEmpty({ kind: z.enum(['POP', 'MUFFE', 'KVZ']).catch('MUFFE'), key: stringOrEmpty });

export const PreviewCable = z.object({
  key: stringOrEmpty,
  cableDesignation: shownName,
  connectionType: anyCode<ConnectionType>().catch('MUFFE_TO_KVZ'),
  endA: cableEnd,
  endB: cableEnd,
  rezizCount: numberOrZero,
  tubeCount: numberOrZero,
  cableColor: color,
  designLengthMeters: numberOrZero,
  endALabel: shownName,
  endBLabel: shownName,
  ductSpecRaw: label,
  isConduitOnly: flagOrFalse,
  ...pageSource,
});
export type PreviewCable = Readonly<z.infer<typeof PreviewCable>>;

export const PreviewPlanCable = z.object({
  cableKey: stringOrEmpty,
  role: z.enum(['INCOMING', 'OUTGOING']).catch('INCOMING'),
  cableDesignation: shownName,
  cableColor: color,
  ductSpecRaw: label,
  rezizCount: numberOrZero,
  endBLabel: shownName,
});
export type PreviewPlanCable = Readonly<z.infer<typeof PreviewPlanCable>>;

export const PreviewMuffeAssignment = z.object({
  key: stringOrEmpty,
  targetKind: z.enum(['TUBE', 'HOUSE_DROP']).catch('TUBE'),
  sourceTube: numberOrZero,
  targetCableKey: label,
  targetTube: looseNullable(z.number()),
  targetLabel: label,
  houseDropDescription: label,
  isTransit: flagOrFalse,
  sourceCableDesignation: shownName,
  sourceCableColor: color,
  targetCableDesignation: label,
  targetCableColor: color,
  ...pageSource,
});
export type PreviewMuffeAssignment = Readonly<z.infer<typeof PreviewMuffeAssignment>>;

export const PreviewReserve = z.object({
  key: stringOrEmpty,
  tube: numberOrZero,
  reserveStatus: ReserveStatus.catch('STANDARD_RESERVE'),
  referenceEvsNumber: looseNullable(z.number()),
  note: label,
  cableDesignation: shownName,
  cableColor: color,
});
export type PreviewReserve = Readonly<z.infer<typeof PreviewReserve>>;

export const PreviewMuffePlan = z.object({
  muffeKey: stringOrEmpty,
  schachtNumber: shownName,
  muffeDesignation: shownName,
  role,
  schachtAddress: stringOrEmpty,
  cables: listOrEmpty(PreviewPlanCable),
  assignments: listOrEmpty(PreviewMuffeAssignment),
  reserves: listOrEmpty(PreviewReserve),
});
export type PreviewMuffePlan = Readonly<z.infer<typeof PreviewMuffePlan>>;

export const PreviewPopAssignment = z.object({
  key: stringOrEmpty,
  sourceCableKey: stringOrEmpty,
  sourceTube: numberOrZero,
  evsNumber: numberOrZero,
  cassetteNumber: numberOrZero,
  positionCode: stringOrEmpty,
  isReserveDownstream: flagOrFalse,
  downstreamLabel: label,
  sourceCableDesignation: shownName,
  sourceCableColor: color,
});
export type PreviewPopAssignment = Readonly<z.infer<typeof PreviewPopAssignment>>;

export const PreviewPopPlan = z.object({
  popKey: stringOrEmpty,
  popDesignation: shownName,
  popAddress: stringOrEmpty,
  assignments: listOrEmpty(PreviewPopAssignment),
  reserves: listOrEmpty(PreviewReserve),
});
export type PreviewPopPlan = Readonly<z.infer<typeof PreviewPopPlan>>;

export const PreviewModel = z.object({
  project: partOrEmpty({ name: stringOrEmpty, locality: stringOrEmpty }),
  pops: listOrEmpty(PreviewPop),
  kvzs: listOrEmpty(PreviewKvz),
  muffes: listOrEmpty(PreviewMuffe),
  evsUnits: listOrEmpty(PreviewEvsUnit),
  cables: listOrEmpty(PreviewCable),
  muffePlans: listOrEmpty(PreviewMuffePlan),
  popPlans: listOrEmpty(PreviewPopPlan),
});
export type PreviewModel = Readonly<z.infer<typeof PreviewModel>>;
