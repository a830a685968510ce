import { z } from 'zod';
import { asItComes } from './asItComes.ts';
import type { EngineeringWorkspace } from './engineeringWorkspace.ts';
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

export type GroupSeverity = 'BLOCKER' | 'REVIEW_REQUIRED' | 'INFO';
export type ResolutionState = 'OPEN' | 'RESOLVED' | 'DEFERRED' | 'BLOCKED_BY_DEPENDENCY';
type Values = Readonly<Record<string, string | number>>;

/** A task: everything that one decision settles. Its texts are keys of the catalogue with their values. */
export interface EngineeringGroup {
  readonly id: string;
  readonly type: string;
  readonly severity: GroupSeverity;
  readonly resolutionState: ResolutionState;
  /** Further issues that follow from it. */
  readonly cascadingIssueCount: number;
  readonly titleKey: string;
  readonly titleParams: Values;
  readonly descriptionKey: string;
  readonly descriptionParams: Values;
  readonly cause: string;
  readonly causeKey?: string;
  readonly causeParams?: Values;
  readonly objectRef: {
    readonly kind: string;
    readonly id: string;
    readonly label: string;
    readonly address?: string;
  };
  readonly affectedConnectionsCount: number;
  readonly relatedObjects: readonly { readonly id: string; readonly role: string; readonly label: string }[];
  readonly dependsOnGroupIds: readonly string[];
  readonly deferred?: { readonly reason: string };
  readonly allowedActions: readonly string[];
  readonly allowedEditor: AllowedEditor;
  readonly editorTargetId?: string;
  readonly childIssues: readonly {
    readonly objectLabel: string;
    readonly messageKey?: string;
    readonly messageParams?: Values;
    readonly message: string;
  }[];
  /** Where in the workbook it stands. */
  readonly sourceTrace: readonly {
    readonly sheet: string;
    readonly rows: readonly number[];
    readonly rawValues: readonly string[];
  }[];
}

export interface EngineeringHistoryEntry {
  readonly id: string;
  readonly summary: string;
  readonly timestamp: string;
  readonly objectLabel: string;
  readonly version: number;
  readonly previousErrorCount: number;
  readonly nextErrorCount: number;
  readonly actorName?: string;
}

export const EngineeringReview = z.object({
  /** Both are those of the import. */
  version: z.int(),
  modelHash: z.string(),
  projectName: z.string(),
  locality: z.string().optional(),
  /** Nothing blocks it any more. */
  canApply: z.boolean(),
  canUndo: z.boolean(),
  lastUndoSummary: z.string().optional(),
  metrics: z.object({
    objectsCount: z.int(),
    cablesCount: z.int(),
    activeSplicesCount: z.int(),
    reservesCount: z.int(),
    blockerCount: z.int(),
    reviewRequiredCount: z.int(),
    infoCount: z.int(),
  }),
  groups: z.array(asItComes<EngineeringGroup>()),
  history: z.array(asItComes<EngineeringHistoryEntry>()),
  workspace: asItComes<EngineeringWorkspace>(),
});
export type EngineeringReview = Readonly<z.infer<typeof EngineeringReview>>;

/** What an action changes, told before it is saved. */
export const ActionImpact = z.object({
  summary: z.string(),
  details: z.array(z.string()),
  /** False when it would bring about something impossible, which `validationErrors` name. */
  valid: z.boolean(),
  validationErrors: z.array(z.string()),
  /** It changes what was confirmed before. */
  touchesConfirmedAssignments: z.boolean(),
  affectedCables: z.int(),
  affectedEvsAssignments: z.int(),
  affectedPopSplices: z.int(),
  affectedMuffeSplices: z.int(),
  affectedReserves: z.int(),
  resolvedBlockers: z.int(),
});
export type ActionImpact = Readonly<z.infer<typeof ActionImpact>>;

/** What is told of an action once it is saved. */
export const SavedImpact = ActionImpact.pick({ summary: true });
export type SavedImpact = Readonly<z.infer<typeof SavedImpact>>;

export const EngineeringAnswer = z.discriminatedUnion('dryRun', [
  z.object({ dryRun: z.literal(true), impact: ActionImpact }),
  z.object({
    dryRun: z.literal(false),
    impact: SavedImpact,
    session: ImportSession,
    review: EngineeringReview,
  }),
]);
export type EngineeringAnswer = Readonly<z.infer<typeof EngineeringAnswer>>;

export const UndoAnswer = z.object({
  review: EngineeringReview,
  session: ImportSession,
  undoneSummary: z.string(),
});
export type UndoAnswer = Readonly<z.infer<typeof UndoAnswer>>;
