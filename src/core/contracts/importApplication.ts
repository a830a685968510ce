import { z } from 'zod';
import { FieldValues } from './editing.ts';
import { listOf, trimmedText, uuid, Version } from './fields.ts';
import { RECOGNITION_CATEGORIES } from './importEntries.ts';
import { PageRect } from './pageGeometry.ts';

/** What the review of an import shows of each kind, in this order. */
export const APPLICATION_FIELDS = {
  Pop: ['designation', 'address', 'note'],
  Schacht: ['number', 'address', 'note'],
  Kvz: ['number', 'address', 'description'],
  Muffe: ['designation', 'schachtKey', 'note'],
  Evs: ['number', 'popKey', 'note'],
  CableConnection: [
    'cableDesignation',
    'rezizCount',
    'fibersPerTube',
    'lineIdentifier',
    'endAKey',
    'endBKey',
    'sourceDuctKey',
    'targetDuctKey',
    'note',
  ],
  MicroductBundle: ['designation', 'ductCount', 'diameter', 'locationKey', 'extraMarkings', 'note'],
  Microduct: ['bundleKey', 'number', 'color', 'note'],
  SpliceAssignment: ['sourceCableKey', 'targetCableKey', 'ownerKey', 'sourceTube', 'targetTube', 'note'],
  SpliceReserve: ['sourceCableKey', 'ownerKey', 'sourceTube', 'note'],
  CableContinuity: ['sourceCableKey', 'targetCableKey', 'note'],
} as const;
export type ApplicationKind = keyof typeof APPLICATION_FIELDS;
export const APPLICATION_KINDS = Object.keys(APPLICATION_FIELDS) as readonly ApplicationKind[];

/** Reviewed after the objects that they connect. */
export const CONNECTION_KINDS: readonly ApplicationKind[] = [
  'CableConnection',
  'MicroductBundle',
  'Microduct',
  'SpliceAssignment',
  'SpliceReserve',
  'CableContinuity',
];

/** What a field can point to. Its value is the key of a planned object, or "existing:<kind>:<id>". */
export const REFERENCE_KINDS: Readonly<Record<string, readonly ApplicationKind[]>> = {
  schachtKey: ['Schacht'],
  popKey: ['Pop'],
  endAKey: ['Muffe', 'Pop', 'Kvz'],
  endBKey: ['Muffe', 'Pop', 'Kvz'],
  sourceDuctKey: ['Microduct'],
  targetDuctKey: ['Microduct'],
  locationKey: ['Pop', 'Kvz', 'Schacht'],
  bundleKey: ['MicroductBundle'],
  ownerKey: ['Muffe', 'Pop'],
  sourceCableKey: ['CableConnection'],
  targetCableKey: ['CableConnection'],
};

const numericFields: readonly string[] = [
  'rezizCount',
  'fibersPerTube',
  'ductCount',
  'diameter',
  'sourceTube',
  'targetTube',
];

/** Cabinets and manholes have numbers with letters. */
export function isNumericField(kind: ApplicationKind, field: string): boolean {
  if (field === 'number') return kind === 'Evs' || kind === 'Microduct';
  return numericFields.includes(field);
}

export const APPLICATION_ACTIONS = ['CREATE', 'LINK_EXISTING', 'UPDATE_DRAFT', 'SKIP', 'CONFLICT'] as const;
export type ApplicationAction = (typeof APPLICATION_ACTIONS)[number];
export const APPLICATION_FILTERS = ['ALL', 'SELECTED', 'BLOCKED', 'SAFE', 'CONFIRMED'] as const;

const kind = z.enum(APPLICATION_KINDS);
const action = z.enum(APPLICATION_ACTIONS);
const source = z.object({ pageNumber: z.number(), rectangle: PageRect });

/** An object or a connection on its way into the project. */
export const ApplicationItem = z.object({
  id: uuid,
  objectType: kind,
  /** Of the existing object, where that is of another kind. */
  targetType: kind.nullish(),
  fields: FieldValues,
  /** What was recognised. */
  original: FieldValues,
  action,
  targetId: uuid.nullish(),
  canUpdateDraft: z.boolean(),
  confirmed: z.boolean(),
  selected: z.boolean(),
  recognitionCategory: z.enum(RECOGNITION_CATEGORIES),
  /** Codes of what blocks it, and of what is left to do after the import. */
  reasons: z.array(z.string()),
  /** What in the project may be the same. */
  candidates: z.array(
    z.looseObject({ id: uuid, ownerLabel: z.string().nullish(), address: z.string().nullish() }),
  ),
  /** Keys of the planned objects that it needs. */
  dependencies: z.array(z.string()),
  sources: z.array(source),
});
export type ApplicationItem = z.infer<typeof ApplicationItem>;

/** A planned object that a field can point to. */
export const ApplicationChoice = z.object({ key: z.string(), kind, fields: FieldValues });
export type ApplicationChoice = z.infer<typeof ApplicationChoice>;

const state = z.enum(['DRAFT', 'APPLIED']);

export const ImportApplication = listOf(ApplicationItem).extend({
  application: z.object({
    version: Version,
    status: state,
    appliedAt: z.string().nullish(),
    /** As in "created:Kvz". */
    result: z.object({ counts: z.record(z.string(), z.number()) }).nullish(),
  }),
  selectedCount: z.number(),
  blocked: z.number(),
  /** The run, its draft or its document have changed since. */
  stale: z.boolean(),
  safeKeys: z.array(uuid),
  choices: z.array(ApplicationChoice),
});
export type ImportApplication = z.infer<typeof ImportApplication>;

export const ApplicationStarted = z.object({ id: uuid });
export const ApplicationStartInput = z.strictObject({ jobId: uuid });
export type ApplicationStartInput = z.infer<typeof ApplicationStartInput>;

export const ApplicationItemsInput = z.strictObject({
  version: Version,
  ids: z.array(uuid).min(1).max(100),
  reason: trimmedText(3, 4000),
  selected: z.boolean().optional(),
  confirmed: z.boolean().optional(),
  fields: FieldValues.optional(),
  action: action.optional(),
  targetId: uuid.nullish(),
  targetType: kind.optional(),
});
export type ApplicationItemsInput = z.infer<typeof ApplicationItemsInput>;
export const ApplicationItemsSaved = z.object({ version: Version });

export const ApplicationPreview = z.object({
  version: Version,
  token: z.string(),
  selectedCount: z.number(),
  blocked: z.number(),
  skipped: z.number(),
  items: z.array(
    z.object({
      id: uuid,
      objectType: kind,
      action,
      fields: FieldValues,
      differences: z.record(z.string(), z.object({ existing: z.unknown(), proposed: z.unknown() })),
      reasons: z.array(z.string()),
      sources: z.array(source),
    }),
  ),
});
export type ApplicationPreview = z.infer<typeof ApplicationPreview>;

export const ApplicationApplyInput = z.strictObject({
  version: Version,
  token: z.string(),
  acknowledge: z.literal(true),
});
export type ApplicationApplyInput = z.infer<typeof ApplicationApplyInput>;
export const ApplicationApplied = z.object({ application: z.object({ status: state }) });

/** An application in the history of its document. */
export const PastApplication = z.object({
  id: uuid,
  createdAt: z.string(),
  actor: z.object({ name: z.string() }),
  status: state,
  jobId: uuid,
  /** Attempts to apply it that were refused. */
  errors: z.array(
    z.object({ at: z.string(), actor: z.string().or(z.object({ name: z.string() })), code: z.string() }),
  ),
  previewSnapshot: z
    .object({ document: z.object({ title: z.string().nullish(), label: z.string().nullish() }).nullish() })
    .nullish(),
});
export type PastApplication = z.infer<typeof PastApplication>;
export const PastApplicationPage = listOf(PastApplication);
