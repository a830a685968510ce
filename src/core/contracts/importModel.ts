import { z } from 'zod';
import { CableOrigin, ColorCode, ConnectionType, PositionCode } from './enumerations.ts';

/*
 * The project that an import would create, as the server stores it, with the source of each record. Only the
 * development server uses the records from `ImportPop` on: the client reads those of `importPreview.ts`.
 */

export const ImportSourceType = z.enum(['EXCEL', 'PDF_RECOGNITION', 'MANUAL', 'ADMIN_CREATED']);
export type ImportSourceType = z.infer<typeof ImportSourceType>;

const CorrectionReason = z.enum([
  'OWNER_CONFIRMED',
  'NORMALIZED_FORMAT',
  'COMPUTED_FORMULA',
  'BUSINESS_DEFAULT',
]);

/** How a value was read or derived. */
const SourceMethod = z.enum([
  'EXCEL_CELL',
  'PDF_TEXT',
  'PDF_TEXT_COORDS',
  'PDF_TEXT_COLOR',
  'VECTOR_GEOMETRY',
  'DERIVED_VECTOR_TRANSIT',
  'DERIVED_EVS_SEQUENCE',
  'DERIVED_REZIZ_BALANCE',
  'DERIVED_RANGE_EXPANSION',
  'BUSINESS_DEFAULT',
  'ADMIN_OVERRIDE',
]);

const Confidence = z.enum(['HIGH', 'MEDIUM', 'LOW']);

export const IssueSeverity = z.enum(['ERROR', 'WARNING', 'INFO', 'REVIEW_REQUIRED']);
export type IssueSeverity = z.infer<typeof IssueSeverity>;

export const SpliceMapCategory = z.enum([
  'MUFFE_SPLICE_TO_KVZ',
  'MUFFE_TRANSIT',
  'POP_DIRECT_TO_KVZ',
  'HOUSE_DROP',
  'MUFFE_RESERVE_WITH_EVS',
  'KVZ_RESERVE_WITH_EVS',
  'MUFFE_RESERVE_NOT_WIRED',
  'KVZ_RESERVE_NOT_WIRED',
]);
export type SpliceMapCategory = z.infer<typeof SpliceMapCategory>;

const EvsPositionStatus = z.enum([
  'CONFIRMED',
  'EVS_POSITION_UNRESOLVED',
  'OWNER_CONFIRMED_RESERVE',
  'NOT_APPLICABLE',
]);

export const ReserveStatus = z.enum(['STANDARD_RESERVE', 'OWNER_CONFIRMED_RESERVE']);
export type ReserveStatus = z.infer<typeof ReserveStatus>;

/** The status that a splice plan gets when the project is created. */
export const TargetPlanStatus = z.enum(['DRAFT', 'APPROVED']);
export type TargetPlanStatus = z.infer<typeof TargetPlanStatus>;

export const MuffeRole = z.enum(['BRANCHING', 'TRANSIT_1_TO_1', 'HOUSE_DISTRIBUTION']);
export type MuffeRole = z.infer<typeof MuffeRole>;

export const ImportPhysicalType = z.enum(['POP', 'MFG']);
export type ImportPhysicalType = z.infer<typeof ImportPhysicalType>;

export const CassetteNumber = z.union([z.literal(1), z.literal(2), z.literal(3)]);
export type CassetteNumber = z.infer<typeof CassetteNumber>;

const text = z.string().min(1);
const positive = z.int().min(1);
const count = z.int().min(0);
const sha256 = z.string().regex(/^[0-9A-F]{64}$/);

/**
 * A rectangle on a page of the source. `PDF_PT`: x and y are the lower left corner in PDF points, and y grows
 * upwards. `NORMALIZED`: all values are fractions of the visible page, measured from its top left corner.
 */
export const ImportRegion = z.strictObject({
  x: z.number(),
  y: z.number(),
  width: z.number().min(0),
  height: z.number().min(0),
  unit: z.enum(['PDF_PT', 'NORMALIZED']).default('PDF_PT'),
});
/** A region as the server sends it. Without a unit, it is in points. */
export type ImportRegion = z.input<typeof ImportRegion>;

const PageRegion = z.strictObject({ page: positive, region: ImportRegion });

const ImportCorrection = z.strictObject({
  field: text,
  originalValue: z.string(),
  normalizedValue: z.string(),
  correctionReason: CorrectionReason,
  correctionSource: text,
});

const TopologyEvidence = z.strictObject({
  lineSegments: z.array(z.string()).default([]),
  endpointEvidence: z.array(z.string()).default([]),
  associatedLabels: z.array(z.string()).default([]),
  notes: z.array(z.string()).optional(),
});

/** The source of a record. */
export const Lineage = z.strictObject({
  sourceType: ImportSourceType,
  sourceDocumentHash: sha256.optional(),
  sheet: text.optional(),
  rowNumber: positive.optional(),
  pageNumber: positive.optional(),
  sourcePages: z.array(positive).optional(),
  sourceRegion: ImportRegion.optional(),
  sourceRegions: z.array(PageRegion).optional(),
  sourceText: z.string().optional(),
  sourceMethod: SourceMethod.optional(),
  confidence: Confidence.optional(),
  requiresReview: z.boolean().optional(),
  derivationRule: z.string().optional(),
  inputEvidence: z.array(z.string()).optional(),
  topologyEvidence: TopologyEvidence.optional(),
  pdfSheetLabel: text.optional(),
  originalIdentifier: z.string().optional(),
  sourceKey: text,
  corrections: z.array(ImportCorrection).default([]),
});
export type Lineage = z.output<typeof Lineage>;

/** An issue found by the server's validation. */
export const ImportIssue = z.strictObject({
  severity: IssueSeverity,
  code: text,
  message: text,
  objectKey: z.string().optional(),
  affectedObjects: z.array(z.string()).optional(),
  sourceRegions: z.array(PageRegion).optional(),
  requiresResolutionBeforeApply: z.boolean().default(false),
  details: z.record(z.string(), z.unknown()).optional(),
  lineage: Lineage.optional(),
});
export type ImportIssue = z.output<typeof ImportIssue>;

const origin = { note: z.string().nullable().default(null), lineage: Lineage };

export const ImportPop = z.strictObject({
  key: text,
  designation: text,
  physicalType: ImportPhysicalType.default('POP'),
  address: z.string().max(500),
  recognitionStatus: z
    .enum(['SOURCE_IDENTIFIED', 'AUTO_CREATED_REVIEW_REQUIRED', 'ADMIN_CONFIRMED'])
    .default('SOURCE_IDENTIFIED'),
  evsCount: count,
  cassettesPerEvs: z.literal(3),
  positionsPerCassette: z.literal(2),
  ...origin,
});
export type ImportPop = z.output<typeof ImportPop>;

export const RezizRangeInCassette = z.enum(['1–12', '13–24']);
export type RezizRangeInCassette = z.infer<typeof RezizRangeInCassette>;

const ImportEvsPosition = z.strictObject({
  code: PositionCode,
  rezizRangeInCassette: RezizRangeInCassette,
  rezizRangeInEvs: text,
});

const ImportEvsCassette = z.strictObject({
  number: CassetteNumber,
  positions: z.array(ImportEvsPosition).length(2),
});

const EvsSheetSlot = z.strictObject({
  evsNumber: positive,
  cassetteNumber: CassetteNumber,
  positionCode: PositionCode,
  rawText: z.string(),
  isFree: z.boolean(),
  cableHint: z.string().nullable(),
  tubeNumber: positive.nullable(),
  destinationHint: z.string().nullable(),
  lineage: Lineage,
});

/** A splice unit of the POP. */
export const ImportEvsUnit = z.strictObject({
  key: text,
  popKey: text,
  number: positive,
  panelNumber: positive.nullable().optional(),
  cableHints: z.array(z.string()).default([]),
  cassettes: z.array(ImportEvsCassette).length(3),
  sheetSlots: z.array(EvsSheetSlot).default([]),
  ...origin,
});
export type ImportEvsUnit = z.output<typeof ImportEvsUnit>;

export const ImportSchacht = z.strictObject({
  key: text,
  number: text,
  address: text,
  isHouseDistributionOnly: z.boolean().default(false),
  metadata: z
    .strictObject({
      haCount: count.optional(),
      weCount: count.optional(),
      housingType: z.string().optional(),
    })
    .default({}),
  ...origin,
});
export type ImportSchacht = z.output<typeof ImportSchacht>;

export const ImportMuffe = z.strictObject({
  key: text,
  schachtKey: text,
  schachtNumber: text,
  designation: text,
  role: MuffeRole,
  ...origin,
});
export type ImportMuffe = z.output<typeof ImportMuffe>;

export const ImportKvz = z.strictObject({
  key: text,
  number: text,
  address: text,
  plannedCassettes: positive,
  incomingCableKey: text,
  /** Whether no closure lies between the cabinet and the POP. */
  isDirectFromPop: z.boolean(),
  metadata: z
    .strictObject({
      haCount: count.optional(),
      weCount: count.optional(),
      housingType: z.string().optional(),
      cabinetType: z.string().optional(),
      activeBundlesCount: count.optional(),
      activeFibersComputed: count.optional(),
      reserveBundlesCount: count.optional(),
      designLengthMeters: count.optional(),
    })
    .default({}),
  ...origin,
});
export type ImportKvz = z.output<typeof ImportKvz>;

export const ImportCableEnd = z.strictObject({ kind: z.enum(['POP', 'MUFFE', 'KVZ']), key: text });
export type ImportCableEnd = z.output<typeof ImportCableEnd>;

const ImportTube = z.strictObject({
  number: positive,
  rezizStart: positive,
  rezizEnd: positive,
  designation: text,
});

/** The duct that a cable runs through. */
const MicroductSpec = z.strictObject({
  rawSpec: text,
  ductCount: positive.nullable(),
  diameterMm: z.number().positive().nullable(),
  color: ColorCode.nullable(),
  bundleSourceId: text.max(200).nullable().optional(),
  position: positive.nullable().optional(),
  /** Whether this is a protective conduit, whose description names no microduct colour. */
  isConduitOnly: z.boolean(),
  linkedCableKey: text,
});

export const ImportCable = z.strictObject({
  key: text,
  cableDesignation: text,
  lineIdentifier: text,
  logicalGroup: text,
  connectionType: ConnectionType,
  origin: CableOrigin,
  endA: ImportCableEnd,
  endB: ImportCableEnd,
  rezizCount: positive,
  fibersPerTube: z.literal(12),
  tubeCount: positive,
  tubes: z.array(ImportTube),
  cableColor: ColorCode.nullable(),
  microduct: MicroductSpec,
  designLengthMeters: count,
  /** The three lists contain tube numbers at the cabinet: in use, wired reserves and unwired reserves. */
  kvzActiveGroups: z.array(positive).default([]),
  kvzReserveWiredGroups: z.array(positive).default([]),
  kvzReserveUnwiredGroups: z.array(positive).default([]),
  /** For a loop between two cabinets: the cable that feeds the loop. */
  loopUpstreamCableKey: text.nullable().optional(),
  ...origin,
});
export type ImportCable = z.output<typeof ImportCable>;

export const ImportMuffeAssignment = z.strictObject({
  key: text,
  sourceCableKey: text,
  sourceTube: positive,
  targetKind: z.enum(['TUBE', 'HOUSE_DROP']),
  /** Null for a house drop, like `targetTube`. */
  targetCableKey: text.nullable(),
  targetTube: positive.nullable(),
  targetLabel: z.string().nullable().default(null),
  targetKvzKey: text.nullable().optional(),
  houseDropDescription: z.string().nullable().default(null),
  schachtNumber: text,
  muffeDesignation: text,
  isTransit: z.boolean(),
  ...origin,
});
export type ImportMuffeAssignment = z.output<typeof ImportMuffeAssignment>;

export const ImportReserve = z.strictObject({
  key: text,
  cableKey: text,
  tube: positive,
  isEvsWiredAtPop: z.boolean().default(false),
  reserveStatus: ReserveStatus.default('STANDARD_RESERVE'),
  referenceEvsNumber: positive.nullable().default(null),
  spliceRequiredAtPop: z.boolean().default(false),
  reason: z
    .enum([
      'MUFFE_TRUNK_RESERVE_UNWIRED',
      'MUFFE_TRUNK_RESERVE_EVS',
      'KVZ_CABLE_RESERVE_UNWIRED',
      'POP_TRUNK_RESERVE_UNWIRED',
      'POP_DIRECT_CABLE_RESERVE_UNWIRED',
      'OWNER_CONFIRMED_RESERVE',
    ])
    .optional(),
  ...origin,
});
export type ImportReserve = z.output<typeof ImportReserve>;

export const ImportMuffePlan = z.strictObject({
  muffeKey: text,
  schachtNumber: text,
  muffeDesignation: text,
  role: MuffeRole,
  targetPlanStatus: TargetPlanStatus.default('DRAFT'),
  cables: z.array(z.strictObject({ cableKey: text, role: z.enum(['INCOMING', 'OUTGOING']) })),
  assignments: z.array(ImportMuffeAssignment),
  reserves: z.array(ImportReserve),
});
export type ImportMuffePlan = z.output<typeof ImportMuffePlan>;

/** A tube of a trunk cable that is spliced onto an EVS position. */
export const ImportPopAssignment = z.strictObject({
  key: text,
  sourceCableKey: text,
  sourceTube: positive,
  evsKey: text,
  evsNumber: positive,
  panelNumber: positive.nullable().optional(),
  cassetteNumber: CassetteNumber,
  positionCode: PositionCode,
  isReserveDownstream: z.boolean(),
  downstreamLabel: z.string().nullable().default(null),
  ...origin,
});
export type ImportPopAssignment = z.output<typeof ImportPopAssignment>;

/** An assignment for which the source doesn't specify the EVS position. */
export const UnresolvedPopAssignment = z.strictObject({
  key: text,
  ownerKind: z.enum(['POP', 'MUFFE']),
  ownerKey: text,
  sourceCableKey: text,
  sourceCableDesignation: text,
  sourceTube: positive,
  targetEvsKey: text.nullable(),
  targetEvsNumber: positive.nullable(),
  panelNumber: positive.nullable().optional(),
  originalEvsText: z.string().optional(),
  cassetteNumber: CassetteNumber.nullable(),
  positionCode: PositionCode.nullable(),
  status: z.literal('EVS_POSITION_UNRESOLVED'),
  requiresResolutionBeforeApply: z.literal(true),
  isReserveDownstream: z.boolean(),
  reason: text,
  clarificationNeeded: text,
  lineage: Lineage,
});
export type UnresolvedPopAssignment = z.output<typeof UnresolvedPopAssignment>;

export const ImportPopPlan = z.strictObject({
  popKey: text,
  targetPlanStatus: TargetPlanStatus.default('DRAFT'),
  cables: z.array(z.strictObject({ cableKey: text, role: z.literal('INCOMING') })),
  assignments: z.array(ImportPopAssignment),
  unresolvedAssignments: z.array(UnresolvedPopAssignment),
  reserves: z.array(ImportReserve),
});
export type ImportPopPlan = z.output<typeof ImportPopPlan>;

/** One row of the splice map, as listed in the source. */
export const SpliceMapRow = z.strictObject({
  rowIndex: positive,
  category: SpliceMapCategory,
  rawStatus: text,
  nodeKind: z.enum(['MUFFE', 'POP_DIRECT']),
  schachtNumber: z.string().nullable(),
  muffeDesignation: z.string().nullable(),
  nodeAddress: z.string(),
  sourceCableDesignation: z.string().nullable(),
  sourceTubeNumber: positive.nullable(),
  sourceDuctSpec: z.string().nullable(),
  targetCableDesignation: z.string().nullable(),
  targetTubeNumber: positive.nullable(),
  targetDuctSpec: z.string().nullable(),
  targetLabel: z.string().nullable(),
  endNodeLabel: z.string(),
  endNodeAddressOrNote: z.string().nullable(),
  evsNumber: positive.nullable(),
  panelNumber: positive.nullable().optional(),
  referenceEvsNumber: positive.nullable().default(null),
  cassetteNumber: CassetteNumber.nullable(),
  positionCode: PositionCode.nullable(),
  evsPositionStatus: EvsPositionStatus,
  spliceRequiredAtPop: z.boolean().default(false),
  isReserve: z.boolean(),
  isTransit: z.boolean(),
  lineage: Lineage,
});
export type SpliceMapRow = z.output<typeof SpliceMapRow>;

export const ImportSourceMeta = z.strictObject({
  sourceType: ImportSourceType,
  fileName: text,
  fileSha256: sha256,
  fileBytes: positive,
  /** Empty for a PDF. */
  sheetNames: z.array(z.string()),
  sourceRowCounts: z.record(z.string(), count).optional(),
  documentVersion: z.string().nullable().default(null),
  customer: z.string().nullable().default(null),
  designer: z.string().nullable().default(null),
  formulaCellsCount: count.default(0),
  emptyFormulaCacheCount: count.default(0),
  /** Whether the server created the POP because the source names none. */
  popAutoCreated: z.boolean().default(false),
  reviewedAutoPopCableKeys: z.array(z.string()).default([]),
  reviewedAutoPopEvsKeys: z.array(z.string()).default([]),
});
export type ImportSourceMeta = z.output<typeof ImportSourceMeta>;

export const ImportModel = z.strictObject({
  schemaVersion: z.literal(1),
  sourceMeta: ImportSourceMeta,
  project: z.strictObject({
    name: text,
    locality: text,
    description: z.string().nullable().default(null),
    lineage: Lineage,
  }),
  pops: z.array(ImportPop),
  evsUnits: z.array(ImportEvsUnit),
  schachts: z.array(ImportSchacht),
  muffes: z.array(ImportMuffe),
  kvzs: z.array(ImportKvz),
  cables: z.array(ImportCable),
  muffePlans: z.array(ImportMuffePlan),
  popPlans: z.array(ImportPopPlan),
  spliceMapRows: z.array(SpliceMapRow),
  issues: z.array(ImportIssue),
  sourceLineage: Lineage,
});
export type ImportModel = z.output<typeof ImportModel>;
