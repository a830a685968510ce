import { z } from 'zod';
import {
  anyCode,
  anything,
  flagOrFalse,
  listOrEmpty,
  looseNullish,
  numberOrZero,
  partOrEmpty,
  shownPageOf,
  stringOrEmpty,
} from './answerFields.ts';
import { FieldValues } from './editing.ts';
import { reason, uuid, Version } from './fields.ts';
import type { RecognitionCategory } from './importEntries.ts';
import { shownPage, shownRectangle } from './sourceRegions.ts';

/** Fields that the review of an import shows for each kind of object, in this order. */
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

/** Connections are reviewed after the objects that they connect. */
export const CONNECTION_KINDS: readonly ApplicationKind[] = [
  'CableConnection',
  'MicroductBundle',
  'Microduct',
  'SpliceAssignment',
  'SpliceReserve',
  'CableContinuity',
];

/**
 * Kinds of objects that a field can refer to. The field's value is the key of a planned object, or
 * "existing:<kind>:<id>".
 */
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

/** Whether the field contains a number. The `number` of a cabinet or manhole can also contain letters. */
export function isNumericField(kind: ApplicationKind, field: string): boolean {
  if (field === 'number') return kind === 'Evs' || kind === 'Microduct';
  return numericFields.includes(field);
}

export const APPLICATION_ACTIONS = ['CREATE', 'LINK_EXISTING', 'UPDATE_DRAFT', 'SKIP', 'CONFLICT'] as const;
export type ApplicationAction = (typeof APPLICATION_ACTIONS)[number];
export const APPLICATION_FILTERS = ['ALL', 'SELECTED', 'BLOCKED', 'SAFE', 'CONFIRMED'] as const;

const action = z.enum(APPLICATION_ACTIONS);
const shownKind = anyCode<ApplicationKind>();
const shownAction = anyCode<ApplicationAction>().catch('CONFLICT');
const source = z.object({ pageNumber: shownPage, rectangle: partOrEmpty(shownRectangle) });
const words = looseNullish(z.string());

/** An object or a connection that is to be imported into the project. */
export const ApplicationItem = z.object({
  id: z.string(),
  objectType: shownKind,
  /** Kind of the existing object, if it differs from `objectType`. */
  targetType: looseNullish(shownKind),
  fields: FieldValues.catch({}),
  /** The values as recognized in the document. */
  original: FieldValues.catch({}),
  action: shownAction,
  targetId: words,
  canUpdateDraft: flagOrFalse,
  confirmed: flagOrFalse,
  selected: flagOrFalse,
  recognitionCategory: anyCode<RecognitionCategory>().catch('REVIEW'),
  /** Codes of the problems that block the item, and of the work that remains after the import. */
  reasons: listOrEmpty(stringOrEmpty),
  /** Existing objects of the project that may be the same as this one. */
  candidates: listOrEmpty(z.looseObject({ id: z.string(), ownerLabel: words, address: words })),
  /** Keys of the planned objects that this item depends on. */
  dependencies: listOrEmpty(stringOrEmpty),
  sources: listOrEmpty(source),
});
export type ApplicationItem = z.infer<typeof ApplicationItem>;

/** A planned object that a field can refer to. */
export const ApplicationChoice = z.object({
  key: stringOrEmpty,
  kind: shownKind,
  fields: FieldValues.catch({}),
});
export type ApplicationChoice = z.infer<typeof ApplicationChoice>;

const state = anyCode<'DRAFT' | 'APPLIED'>().catch('DRAFT');

export const ImportApplication = shownPageOf(ApplicationItem).extend({
  application: z.object({
    version: numberOrZero,
    status: state,
    appliedAt: words,
    /** Number of objects by outcome and kind, such as "created:Kvz". */
    result: looseNullish(z.object({ counts: z.record(z.string(), numberOrZero).catch({}) })),
  }),
  selectedCount: numberOrZero,
  blocked: numberOrZero,
  /** Whether the analysis, its draft or its document has changed since the import was prepared. */
  stale: flagOrFalse,
  safeKeys: listOrEmpty(z.string()),
  choices: listOrEmpty(ApplicationChoice),
});
export type ImportApplication = z.infer<typeof ImportApplication>;

export const ApplicationStarted = z.object({ id: z.string() });
export const ApplicationStartInput = z.strictObject({ jobId: uuid });
export type ApplicationStartInput = z.infer<typeof ApplicationStartInput>;

export const ApplicationItemsInput = z.strictObject({
  version: Version,
  /** Ids as sent by the server. They needn't be UUIDs. */
  ids: z.array(z.string()).min(1).max(100),
  reason,
  selected: z.boolean().optional(),
  confirmed: z.boolean().optional(),
  fields: FieldValues.optional(),
  action: action.optional(),
  targetId: z.string().nullish(),
  targetType: shownKind.optional(),
});
export type ApplicationItemsInput = z.infer<typeof ApplicationItemsInput>;
export const ApplicationItemsSaved = z.object({ version: numberOrZero });

export const ApplicationPreview = z.object({
  version: numberOrZero,
  token: z.string(),
  selectedCount: numberOrZero,
  blocked: numberOrZero,
  skipped: numberOrZero,
  items: listOrEmpty(
    z.object({
      id: stringOrEmpty,
      objectType: shownKind,
      action: shownAction,
      fields: FieldValues.catch({}),
      /**
       * By field name. The user confirms all differences, so malformed ones can't be skipped: they make the answer
       * invalid.
       */
      differences: z.preprocess(
        (differences) => differences ?? {},
        z.record(z.string(), partOrEmpty({ existing: anything, proposed: anything })),
      ),
      reasons: listOrEmpty(stringOrEmpty),
      sources: listOrEmpty(source),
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

/** An earlier import, in the history of its document. */
export const PastApplication = z.object({
  id: z.string(),
  createdAt: stringOrEmpty,
  actor: partOrEmpty({ name: stringOrEmpty }),
  status: state,
  jobId: stringOrEmpty,
  /** Attempts to apply the import that the server refused. */
  errors: listOrEmpty(
    z.object({
      at: stringOrEmpty,
      actor: z
        .string()
        .or(z.object({ name: stringOrEmpty }))
        .catch(''),
      code: stringOrEmpty,
    }),
  ),
  previewSnapshot: looseNullish(
    z.object({ document: looseNullish(z.object({ title: words, label: words })) }),
  ),
});
export type PastApplication = z.infer<typeof PastApplication>;
export const PastApplicationPage = shownPageOf(PastApplication);
