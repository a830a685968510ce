import { z } from 'zod';
import { anyCode } from './answerFields.ts';
import { CableConnection, lineIdentifier } from './cables.ts';
import {
  type CableIssueCode,
  CableSide,
  type ConnectionType,
  type ConstructionStatus,
  EndpointType,
  MuffeChecklistCode,
  SplicingSource,
} from './enumerations.ts';
import { hasChange, lineText, trimmedText, UserRef, uuid, Version } from './fields.ts';
import { HouseDrop } from './houseDrop.ts';
import { Schacht } from './schacht.ts';

/** A splice closure in its manhole. */
export const Muffe = z.object({
  id: uuid,
  projectId: uuid,
  schachtId: uuid,
  designation: z.string(),
  version: Version,
  status: anyCode<ConstructionStatus>(),
  workCompleted: z.boolean(),
  /** In percent. */
  workProgress: z.number(),
  hasOpenIssues: z.boolean(),
  connectionsConfirmed: z.boolean(),
  confirmationVersion: Version,
  confirmedAt: z.string().nullable(),
  confirmedBy: UserRef.nullable(),
  createdAt: z.string(),
  updatedAt: z.string(),
  schacht: Schacht.omit({ muffeCount: true }),
  /** The number of the closure's directions. */
  workCount: z.number(),
  activeSplicePlanId: uuid.nullable(),
  spliceRequired: z.number(),
  spliceCompleted: z.number(),
  spliceComplete: z.boolean(),
  splicePlanPending: z.boolean(),
  detailedSplicing: z.boolean(),
  isHouseDistribution: z.boolean().optional(),
});
export type Muffe = z.infer<typeof Muffe>;

export const MuffeChecklistItem = z.object({
  id: uuid,
  code: anyCode<MuffeChecklistCode>(),
  completed: z.boolean(),
  completedAt: z.string().nullable(),
  updatedAt: z.string(),
  updatedBy: UserRef.nullable(),
  version: Version,
});
export type MuffeChecklistItem = z.infer<typeof MuffeChecklistItem>;

export const MuffeDetail = Muffe.extend({
  houseDropDocumentation: z.array(HouseDrop).optional(),
  checklist: z.array(MuffeChecklistItem),
  /** The closure's size: 6 or 12 cassettes. Any other value means that no size has been chosen yet. */
  installedCassettes: z.int().nullable().optional(),
  cassettesVersion: Version.optional(),
});
export type MuffeDetail = z.infer<typeof MuffeDetail>;

export const ConnectionSummary = z.object({
  id: uuid,
  type: anyCode<ConnectionType>(),
  lineIdentifier: z.string(),
  version: Version,
});
export type ConnectionSummary = z.infer<typeof ConnectionSummary>;

export const CableWorkIssue = z.object({
  id: uuid,
  code: anyCode<CableIssueCode>(),
  active: z.boolean(),
  side: CableSide.optional(),
});
export type CableWorkIssue = z.infer<typeof CableWorkIssue>;

/** A direction of a closure: one connection that leaves the closure. */
export const MuffeCableWork = z.object({
  id: uuid,
  muffeId: uuid,
  connectionId: uuid,
  projectId: uuid,
  prepared: z.boolean(),
  spliced: z.boolean(),
  legacySpliced: z.boolean(),
  /**
   * `PLAN`: `spliced` follows the splice plan. `LEGACY`: users set `spliced` by hand. With a source that this version
   * doesn't know yet, they can't.
   */
  splicingSource: SplicingSource.catch('PLAN'),
  physicalCable: CableConnection.nullable(),
  localEndSide: CableSide,
  /** The length recorded before the direction had a cable. */
  legacyCableLength: z.number().nullable(),
  cableLength: z.number().nullable(),
  cableLabelInstalled: z.boolean(),
  mikrorohrverband: z.string().nullable(),
  bd: z.string().nullable(),
  technicalNotes: z.string().nullable(),
  version: Version,
  createdAt: z.string(),
  updatedAt: z.string(),
  updatedBy: UserRef.nullable(),
  connection: ConnectionSummary,
  /** The object at the other end of the connection. */
  target: z.object({ id: uuid, type: anyCode<EndpointType>(), label: z.string(), address: z.string() }),
  issues: z.array(CableWorkIssue),
});
export type MuffeCableWork = z.infer<typeof MuffeCableWork>;

/** At most one of `checklistCode`, `workId` and `assignmentId` is set. It names the subject of the comment. */
export const MuffeComment = z.object({
  id: uuid,
  muffeId: uuid,
  text: z.string(),
  checklistCode: anyCode<MuffeChecklistCode>().nullable(),
  workId: uuid.nullable(),
  assignmentId: uuid.nullable(),
  version: Version,
  createdAt: z.string(),
  updatedAt: z.string(),
  author: UserRef,
  /** The label of the direction that `workId` refers to. */
  workLabel: z.string().nullable(),
});
export type MuffeComment = z.infer<typeof MuffeComment>;

export const MuffeInput = z.strictObject({ designation: lineText(1, 100) });
export type MuffeInput = z.infer<typeof MuffeInput>;

export const MuffeRenameInput = MuffeInput.extend({ version: Version });
export type MuffeRenameInput = z.infer<typeof MuffeRenameInput>;

/** Sets the closure's size. Null means that no size has been chosen. */
export const MuffeCassettesInput = z.strictObject({
  installedCassettes: z.literal([6, 12]).nullable(),
  version: Version,
});
export type MuffeCassettesInput = z.infer<typeof MuffeCassettesInput>;

/** Confirms that the list of directions is complete, or withdraws the confirmation. */
export const DirectionsConfirmationInput = z.strictObject({ confirmed: z.boolean(), version: Version });
export type DirectionsConfirmationInput = z.infer<typeof DirectionsConfirmationInput>;

export const ConnectionInput = z.strictObject({
  targetType: EndpointType.extract(['KVZ', 'MUFFE']),
  targetId: uuid.toLowerCase(),
  lineIdentifier,
});
export type ConnectionInput = z.infer<typeof ConnectionInput>;

export const ConnectionRenameInput = z.strictObject({ lineIdentifier, version: Version });
export type ConnectionRenameInput = z.infer<typeof ConnectionRenameInput>;

/**
 * What the removal of a connection would run into: an approved plan prevents it, and completed work would be lost.
 */
export const DeletionPreview = z.object({
  blockedByApprovedPlan: z.boolean(),
  hasCompletedWork: z.boolean(),
});
export type DeletionPreview = z.infer<typeof DeletionPreview>;

export const MuffeCableWorkInput = z
  .strictObject({
    version: Version,
    prepared: z.boolean().optional(),
    spliced: z.boolean().optional(),
    cableLength: z.number().min(0).max(10_000_000).nullable().optional(),
    cableLabelInstalled: z.boolean().optional(),
    mikrorohrverband: lineText(0, 200).nullable().optional(),
    bd: lineText(0, 100).nullable().optional(),
    technicalNotes: trimmedText(0, 1000).nullable().optional(),
  })
  .refine(hasChange, 'At least one field is required');
export type MuffeCableWorkInput = z.infer<typeof MuffeCableWorkInput>;

export const MuffeCommentInput = z
  .strictObject({
    text: trimmedText(1, 4000),
    checklistCode: MuffeChecklistCode.nullable().default(null),
    workId: uuid.nullable().default(null),
    assignmentId: uuid.nullable().default(null),
  })
  .refine(
    ({ checklistCode, workId, assignmentId }) =>
      [checklistCode, workId, assignmentId].filter((scope) => scope !== null).length <= 1,
    'Choose a single scope',
  );
export type MuffeCommentInput = z.infer<typeof MuffeCommentInput>;
