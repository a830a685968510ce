import { z } from 'zod';
import {
  flagOrFalse,
  listOrEmpty,
  looseOptional,
  numberOrZero,
  partOrEmpty,
  stringOrEmpty,
} from './answerFields.ts';
import { EngineeringWorkspace } from './engineeringWorkspace.ts';
import { ImportSession } from './projectImports.ts';

/* The review of an import as a network: blockers, items to confirm, and the records that the editors change. */

export const AllowedEditor = z.enum([
  'POP_EDITOR',
  'CABLE_EDITOR',
  'EVS_EDITOR',
  'MUFFE_SPLICE_EDITOR',
  'RESERVE_EDITOR',
  'OBJECT_EDITOR',
  'INFO_ONLY',
]);
export type AllowedEditor = z.infer<typeof AllowedEditor>;
export type EditorKind = Exclude<AllowedEditor, 'INFO_ONLY'>;

export const GroupSeverity = z.enum(['BLOCKER', 'REVIEW_REQUIRED', 'INFO']);
export type GroupSeverity = z.infer<typeof GroupSeverity>;
export const ResolutionState = z.enum(['OPEN', 'RESOLVED', 'DEFERRED', 'BLOCKED_BY_DEPENDENCY']);
export type ResolutionState = z.infer<typeof ResolutionState>;

/** Values for the placeholders of a text. */
const textValues = z.record(z.string(), z.unknown()).transform((values) => {
  const told = Object.entries(values).filter(
    (member): member is [string, string | number] =>
      typeof member[1] === 'string' || typeof member[1] === 'number',
  );
  return Object.fromEntries(told);
});

/**
 * A task: all issues that one decision resolves. Its texts are translation keys with values for their placeholders.
 */
export const EngineeringGroup = z.object({
  id: stringOrEmpty,
  type: stringOrEmpty,
  severity: GroupSeverity.catch('REVIEW_REQUIRED'),
  resolutionState: ResolutionState.catch('OPEN'),
  /** Number of further issues that this task causes. */
  cascadingIssueCount: numberOrZero,
  titleKey: stringOrEmpty,
  titleParams: textValues.catch({}),
  descriptionKey: stringOrEmpty,
  descriptionParams: textValues.catch({}),
  cause: stringOrEmpty,
  causeKey: looseOptional(z.string()),
  causeParams: looseOptional(textValues),
  objectRef: partOrEmpty({
    kind: stringOrEmpty,
    id: stringOrEmpty,
    label: stringOrEmpty,
    address: looseOptional(z.string()),
  }),
  affectedConnectionsCount: numberOrZero,
  relatedObjects: listOrEmpty(z.object({ id: stringOrEmpty, role: stringOrEmpty, label: stringOrEmpty })),
  dependsOnGroupIds: listOrEmpty(stringOrEmpty),
  deferred: looseOptional(z.object({ reason: stringOrEmpty })),
  allowedActions: listOrEmpty(stringOrEmpty),
  allowedEditor: AllowedEditor.catch('INFO_ONLY'),
  editorTargetId: looseOptional(z.string()),
  childIssues: listOrEmpty(
    z.object({
      objectLabel: stringOrEmpty,
      messageKey: looseOptional(z.string()),
      messageParams: looseOptional(textValues),
      message: stringOrEmpty,
    }),
  ),
  /** Workbook rows that the task is about. */
  sourceTrace: listOrEmpty(
    z.object({
      sheet: stringOrEmpty,
      rows: listOrEmpty(numberOrZero),
      rawValues: listOrEmpty(stringOrEmpty),
    }),
  ),
});
export type EngineeringGroup = Readonly<z.infer<typeof EngineeringGroup>>;

export const EngineeringHistoryEntry = z.object({
  id: stringOrEmpty,
  summary: stringOrEmpty,
  timestamp: stringOrEmpty,
  objectLabel: stringOrEmpty,
  version: numberOrZero,
  previousErrorCount: numberOrZero,
  nextErrorCount: numberOrZero,
  actorName: looseOptional(z.string()),
});
export type EngineeringHistoryEntry = Readonly<z.infer<typeof EngineeringHistoryEntry>>;

export const EngineeringReview = z.object({
  /**
   * Version and hash of the review, which can differ from those of the import. Every change must send them back.
   */
  version: numberOrZero,
  modelHash: z.string(),
  projectName: stringOrEmpty,
  locality: looseOptional(z.string()),
  /** Whether no blockers are left. */
  canApply: flagOrFalse,
  canUndo: flagOrFalse,
  lastUndoSummary: looseOptional(z.string()),
  metrics: partOrEmpty({
    objectsCount: numberOrZero,
    cablesCount: numberOrZero,
    activeSplicesCount: numberOrZero,
    reservesCount: numberOrZero,
    blockerCount: numberOrZero,
    reviewRequiredCount: numberOrZero,
    infoCount: numberOrZero,
  }),
  groups: listOrEmpty(EngineeringGroup),
  history: listOrEmpty(EngineeringHistoryEntry),
  workspace: EngineeringWorkspace,
});
export type EngineeringReview = Readonly<z.infer<typeof EngineeringReview>>;

/** Effects of an action, shown before it is saved. */
export const ActionImpact = z.object({
  summary: stringOrEmpty,
  details: listOrEmpty(stringOrEmpty),
  /** Whether the action is possible. If not, `validationErrors` contains the reasons. */
  valid: flagOrFalse,
  validationErrors: listOrEmpty(stringOrEmpty),
  /** Whether the action changes assignments that a user has confirmed. */
  touchesConfirmedAssignments: flagOrFalse,
  affectedCables: numberOrZero,
  affectedEvsAssignments: numberOrZero,
  affectedPopSplices: numberOrZero,
  affectedMuffeSplices: numberOrZero,
  affectedReserves: numberOrZero,
  resolvedBlockers: numberOrZero,
});
export type ActionImpact = Readonly<z.infer<typeof ActionImpact>>;

/** The part of the impact that is shown after the action has been saved. */
export const SavedImpact = ActionImpact.pick({ summary: true });
export type SavedImpact = Readonly<z.infer<typeof SavedImpact>>;

/** `dryRun` is only true in the answer to a dry run. */
export const EngineeringAnswer = z.union([
  z.object({ dryRun: z.literal(true), impact: ActionImpact }),
  z.object({
    dryRun: z.literal(false).default(false),
    impact: SavedImpact,
    session: ImportSession,
    review: EngineeringReview,
  }),
]);
export type EngineeringAnswer = Readonly<z.infer<typeof EngineeringAnswer>>;

export const UndoAnswer = z.object({
  review: EngineeringReview,
  session: ImportSession,
  undoneSummary: stringOrEmpty,
});
export type UndoAnswer = Readonly<z.infer<typeof UndoAnswer>>;
