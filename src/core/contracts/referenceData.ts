import { z } from 'zod';
import {
  anyCode,
  anything,
  listOrEmpty,
  looseNullable,
  looseNullish,
  numberOrZero,
  partOrEmpty,
  shownPageOf,
  stringOrEmpty,
} from './answerFields.ts';
import { FieldValues } from './editing.ts';
import { lineText, trimmedText, uuid, Version } from './fields.ts';
import { PageRect } from './pageGeometry.ts';
import { shownPage, shownRectangle } from './sourceRegions.ts';

export const REFERENCE_OBJECT_TYPES = [
  'Schacht',
  'Muffe',
  'Kvz',
  'Pop',
  'Evs',
  'CableConnection',
  'CableEnd',
  'CableTube',
  'MicroductBundle',
  'Microduct',
  'PhysicalConnection',
  'SpliceAssignment',
  'SpliceReserve',
  'CableLengthMarker',
] as const;
export type ReferenceObjectType = (typeof REFERENCE_OBJECT_TYPES)[number];

/** Serious mistakes that an analysis can make. */
export const REFERENCE_ISSUE_CODES = [
  'WRONG_MUFFE_OWNER',
  'WRONG_CABLE',
  'WRONG_MICRODUCT',
  'WRONG_BD_RANGE',
  'WRONG_HK_BD',
  'WRONG_SPLICE_PAIR',
  'WRONG_EVS_POSITION',
  'FALSE_PHYSICAL_CONNECTION',
] as const;

export const REFERENCE_FIELDS = [
  'number',
  'designation',
  'address',
  'schachtNumber',
  'cableDesignation',
  'rezizCount',
  'fibersPerTube',
  'recordedColor',
  'ductCount',
  'diameter',
  'ownerType',
  'ownerDesignation',
  'sourceTube',
  'sourceTubeRange',
  'targetCableDesignation',
  'targetTube',
  'targetTubeRange',
  'evsNumber',
  'evsRange',
  'cassetteNumber',
  'position',
  'allocationKind',
  'from',
  'to',
  'lengthMarkA',
  'lengthMarkB',
  'totalCableLength',
  'usedTubeRange',
] as const;

/** The field `number` is also numeric, but only for an EVS. */
export const REFERENCE_NUMERIC_FIELDS: readonly string[] = [
  'rezizCount',
  'fibersPerTube',
  'ductCount',
  'diameter',
  'sourceTube',
  'targetTube',
  'evsNumber',
  'cassetteNumber',
  'lengthMarkA',
  'lengthMarkB',
  'totalCableLength',
];

export const REFERENCE_LISTS = ['records', 'coverage', 'issues'] as const;
export type ReferenceList = (typeof REFERENCE_LISTS)[number];

const objectType = z.enum(REFERENCE_OBJECT_TYPES);
const region = PageRect.safeExtend({ pageNumber: z.int().min(1) });
const required = trimmedText(1, 4000);
const metricScope = z.enum(['FIELD_RECORDS', 'UNIQUE_EVS_NUMBERS']);
const observation = z.looseObject({ value: anything });

/** An object that a user has read from the page, to measure the quality of an analysis. */
export const ReferenceRecordInput = z.strictObject({
  version: Version.optional(),
  region,
  objectType,
  designation: lineText(0, 200),
  rawValue: trimmedText(0, 4000),
  normalized: FieldValues,
  related: z.array(lineText(1, 200)),
  source: trimmedText(0, 4000),
  status: z.enum(['DRAFT', 'CONFIRMED', 'REJECTED']),
});
export type ReferenceRecordInput = z.infer<typeof ReferenceRecordInput>;

/** A region in which a user has recorded all objects of a type. If an analysis finds more there, it is wrong. */
export const ReferenceCoverageInput = z.strictObject({
  version: Version.optional(),
  region,
  objectType,
  metricScope,
  note: required,
  status: z.enum(['DRAFT', 'CONFIRMED']),
});
export type ReferenceCoverageInput = z.infer<typeof ReferenceCoverageInput>;

export const ReferenceIssueInput = z.strictObject({
  version: Version.optional(),
  region,
  jobId: uuid,
  code: z.enum(REFERENCE_ISSUE_CODES),
  observed: observation,
  expected: observation,
  reason: required,
  correction: required,
  status: z.enum(['OPEN', 'FIXED', 'REJECTED']),
});
export type ReferenceIssueInput = z.infer<typeof ReferenceIssueInput>;

export type ReferenceInput = ReferenceRecordInput | ReferenceCoverageInput | ReferenceIssueInput;
export const REFERENCE_INPUTS: Readonly<Record<ReferenceList, z.ZodType<ReferenceInput>>> = {
  records: ReferenceRecordInput,
  coverage: ReferenceCoverageInput,
  issues: ReferenceIssueInput,
};

export const REFERENCE_STATES = {
  records: ['DRAFT', 'CONFIRMED', 'REJECTED'],
  coverage: ['DRAFT', 'CONFIRMED', 'REJECTED'],
  issues: ['OPEN', 'FIXED', 'REJECTED'],
} as const satisfies Record<ReferenceList, readonly string[]>;

type ReferenceIssueCode = (typeof REFERENCE_ISSUE_CODES)[number];

const shownRegion = z.object({ pageNumber: shownPage, ...shownRectangle });
const shownType = anyCode<ReferenceObjectType>();
const words = looseNullish(z.string());

/** An item of any of the three `REFERENCE_LISTS`. */
export const ReferenceRecord = z.object({
  id: z.string(),
  version: numberOrZero,
  status: stringOrEmpty,
  author: looseNullish(z.object({ name: stringOrEmpty })),
  updatedAt: stringOrEmpty,
  region: partOrEmpty(shownRegion.shape),
  objectType: looseNullish(shownType),
  designation: words,
  rawValue: words,
  normalized: looseNullish(FieldValues),
  related: looseNullish(z.array(stringOrEmpty)),
  source: words,
  metricScope: looseNullish(metricScope),
  note: words,
  jobId: words,
  code: looseNullish(anyCode<ReferenceIssueCode>()),
  observed: looseNullish(observation),
  expected: looseNullish(observation),
  reason: words,
  correction: words,
});
export type ReferenceRecord = z.infer<typeof ReferenceRecord>;
export const ReferenceRecordPage = shownPageOf(ReferenceRecord);

export const QUALITY_KINDS = ['MATCH', 'FALSE_POSITIVE', 'FALSE_NEGATIVE', 'CONFLICT'] as const;
const validity = anyCode<'NOT_VALIDATED' | 'PARTIALLY_VALIDATED' | 'VALIDATED'>().catch('NOT_VALIDATED');
const compared = looseNullish(
  z.object({ normalized: FieldValues.catch({}), region: looseNullish(shownRegion) }),
);
const rate = looseNullable(z.number());

/** The quality of an analysis, measured against the objects that users have confirmed. */
export const QualityReport = z.object({
  status: validity,
  checkedPages: listOrEmpty(numberOrZero),
  confirmedCount: numberOrZero,
  results: listOrEmpty(
    z.object({
      objectType: shownType.catch('PhysicalConnection'),
      status: validity,
      tp: numberOrZero,
      fp: numberOrZero,
      fn: numberOrZero,
      precision: rate,
      recall: rate,
      f1: rate,
    }),
  ),
  items: listOrEmpty(
    z.object({
      kind: anyCode<(typeof QUALITY_KINDS)[number]>().catch('CONFLICT'),
      objectType: shownType.catch('PhysicalConnection'),
      reference: compared,
      candidate: compared,
    }),
  ),
  total: numberOrZero,
});
export type QualityReport = z.infer<typeof QualityReport>;
