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

/** An import checked as a network: what blocks it, what waits for a confirmation, and what the editors work on. */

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

/** What stands for the placeholders of a text. */
const textValues = z.record(z.string(), z.unknown()).transform((values) => {
  const told = Object.entries(values).filter(
    (member): member is [string, string | number] =>
      typeof member[1] === 'string' || typeof member[1] === 'number',
  );
  return Object.fromEntries(told);
});

/** A task: everything that one decision settles. Its texts are keys of the catalogue with their values. */
export const EngineeringGroup = z.object({
  id: stringOrEmpty,
  type: stringOrEmpty,
  severity: GroupSeverity.catch('REVIEW_REQUIRED'),
  resolutionState: ResolutionState.catch('OPEN'),
  /** Further issues that follow from it. */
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
  /** Where in the workbook it stands. */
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
  /** Both are its own: they go back with every change, and needn't be those of the import. */
  version: numberOrZero,
  modelHash: z.string(),
  projectName: stringOrEmpty,
  locality: looseOptional(z.string()),
  /** Nothing blocks it any more. */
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

/** What an action changes, told before it is saved. */
export const ActionImpact = z.object({
  summary: stringOrEmpty,
  details: listOrEmpty(stringOrEmpty),
  /** False when it would bring about something impossible, which `validationErrors` name. */
  valid: flagOrFalse,
  validationErrors: listOrEmpty(stringOrEmpty),
  /** It changes what was confirmed before. */
  touchesConfirmedAssignments: flagOrFalse,
  affectedCables: numberOrZero,
  affectedEvsAssignments: numberOrZero,
  affectedPopSplices: numberOrZero,
  affectedMuffeSplices: numberOrZero,
  affectedReserves: numberOrZero,
  resolvedBlockers: numberOrZero,
});
export type ActionImpact = Readonly<z.infer<typeof ActionImpact>>;

/** What is told of an action once it is saved. */
export const SavedImpact = ActionImpact.pick({ summary: true });
export type SavedImpact = Readonly<z.infer<typeof SavedImpact>>;

/** A dry run says that it is one. */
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
