import { z } from 'zod';
import { lazySchema } from './lazySchema.ts';

// Select boxes and filters list the values in the order given here.

export const ProjectStatus = lazySchema(() => z.enum(['ACTIVE', 'ARCHIVED']));
export type ProjectStatus = z.infer<typeof ProjectStatus>;

export const ConstructionStatus = lazySchema(() =>
  z.enum(['NOT_STARTED', 'IN_PROGRESS', 'COMPLETED', 'COMPLETED_WITH_ISSUES']),
);
export type ConstructionStatus = z.infer<typeof ConstructionStatus>;

export const KvzChecklistCode = lazySchema(() =>
  z.enum(['PIPES', 'GAS_STOPS', 'CABLE', 'CASSETTES', 'END_CAPS', 'CABLE_PREPARATION']),
);
export type KvzChecklistCode = z.infer<typeof KvzChecklistCode>;

/** The checklist items that crews check. Cassettes are counted instead. */
export const OfflineKvzChecklistCode = lazySchema(() => KvzChecklistCode.exclude(['CASSETTES']));
export type OfflineKvzChecklistCode = z.infer<typeof OfflineKvzChecklistCode>;

export const MuffeChecklistCode = lazySchema(() => z.enum(['ENCLOSURE', 'CABLE']));
export type MuffeChecklistCode = z.infer<typeof MuffeChecklistCode>;

export const KvzIssueCode = lazySchema(() => z.enum(['CABLE_LENGTH_MISSING', 'CABLE_LABEL_MISSING']));
export type KvzIssueCode = z.infer<typeof KvzIssueCode>;

export const CableIssueCode = lazySchema(() =>
  z.enum(['CABLE_LENGTH_MISSING', 'CABLE_LABEL_MISSING', 'CABLE_MARKER_ERROR']),
);
export type CableIssueCode = z.infer<typeof CableIssueCode>;

/** Ordered by tube and fibre number: 1 is red, and 13 is red again. */
export const COLOR_CODES = [
  'RED',
  'GREEN',
  'BLUE',
  'YELLOW',
  'WHITE',
  'GRAY',
  'BROWN',
  'VIOLET',
  'TURQUOISE',
  'BLACK',
  'ORANGE',
  'PINK',
] as const;
export const ColorCode = lazySchema(() => z.enum(COLOR_CODES));
export type ColorCode = z.infer<typeof ColorCode>;

export const CableOrigin = lazySchema(() => z.enum(['UNKNOWN', 'POP', 'DISTRIBUTION']));
export type CableOrigin = z.infer<typeof CableOrigin>;

export const CableSide = lazySchema(() => z.enum(['A', 'B']));
export type CableSide = z.infer<typeof CableSide>;

export const EndpointType = lazySchema(() => z.enum(['MUFFE', 'KVZ', 'POP']));
export type EndpointType = z.infer<typeof EndpointType>;

export const LocationType = lazySchema(() => z.enum(['SCHACHT', 'KVZ', 'POP']));
export type LocationType = z.infer<typeof LocationType>;

export const ConnectionType = lazySchema(() =>
  z.enum(['MUFFE_TO_KVZ', 'MUFFE_TO_MUFFE', 'MUFFE_TO_POP', 'POP_TO_KVZ', 'KVZ_TO_KVZ']),
);
export type ConnectionType = z.infer<typeof ConnectionType>;

export const TubeAllocation = lazySchema(() => z.enum(['UNASSIGNED', 'RESERVE', 'ASSIGNED']));
export type TubeAllocation = z.infer<typeof TubeAllocation>;

export const SplicePlanStatus = lazySchema(() => z.enum(['DRAFT', 'APPROVED', 'SUPERSEDED']));
export type SplicePlanStatus = z.infer<typeof SplicePlanStatus>;

export const PlanCableRole = lazySchema(() => z.enum(['INCOMING', 'OUTGOING']));
export type PlanCableRole = z.infer<typeof PlanCableRole>;

export const CompletionSource = lazySchema(() => z.enum(['WORKER', 'CARRIED']));
export type CompletionSource = z.infer<typeof CompletionSource>;

export const PopSpliceStatus = lazySchema(() =>
  z.enum(['COMPLETED', 'IN_PROGRESS', 'NOT_STARTED', 'NOT_APPROVED']),
);
export type PopSpliceStatus = z.infer<typeof PopSpliceStatus>;

export const PopPhysicalType = lazySchema(() => z.enum(['POP', 'MFG']));
export type PopPhysicalType = z.infer<typeof PopPhysicalType>;

/** The two halves of an EVS cassette: A holds fibres 1 to 12, B holds fibres 13 to 24. */
export const PositionCode = lazySchema(() => z.enum(['A', 'B']));
export type PositionCode = z.infer<typeof PositionCode>;

export const DrumStatus = lazySchema(() => z.enum(['ACTIVE', 'EMPTY', 'RETURNED']));
export type DrumStatus = z.infer<typeof DrumStatus>;

export const SplicingSource = lazySchema(() => z.enum(['PLAN', 'LEGACY']));
export type SplicingSource = z.infer<typeof SplicingSource>;

export const ENTITY_KINDS = [
  'Project',
  'Kvz',
  'Schacht',
  'Muffe',
  'Pop',
  'Evs',
  'CableConnection',
  'CableEnd',
  'MicroductBundle',
  'Microduct',
  'CableTube',
  'SplicePlan',
  'SpliceAssignment',
  'SpliceProposal',
  'SpliceReserve',
  'CableContinuity',
] as const;
export type EntityKind = (typeof ENTITY_KINDS)[number];

export const IMPORT_ENTRY_KINDS = [
  'Kvz',
  'Schacht',
  'Muffe',
  'Pop',
  'Evs',
  'CableConnection',
  'MicroductBundle',
  'Microduct',
  'SpliceAssignment',
] as const;
export type ImportEntryKind = (typeof IMPORT_ENTRY_KINDS)[number];

export const DOCUMENT_STATES = ['UPLOADED', 'EDITING', 'REVIEW', 'CONFIRMED', 'REPLACED'] as const;
export type DocumentState = (typeof DOCUMENT_STATES)[number];

export const IMPORT_ENTRY_STATES = ['NEW', 'REVIEWING', 'CONFIRMED', 'REJECTED', 'CONFLICT'] as const;
export type ImportEntryState = (typeof IMPORT_ENTRY_STATES)[number];

export const PROPOSED_ACTIONS = ['CREATE', 'LINK', 'CHANGE', 'KEEP'] as const;
export type ProposedAction = (typeof PROPOSED_ACTIONS)[number];
