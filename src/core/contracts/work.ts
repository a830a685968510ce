import { z } from 'zod';
import {
  anyCode,
  looseNullable,
  looseNullish,
  looseOptional,
  partOrEmpty,
  readableRows,
  shownName,
  stringOrEmpty,
} from './answerFields.ts';
import { PositionCode, type SplicePlanStatus } from './enumerations.ts';
import { uuid, Version } from './fields.ts';
import { HouseDrop } from './houseDrop.ts';
import { lazySchema } from './lazySchema.ts';
import { OperationPlan } from './operations.ts';

export const WorkStatus = lazySchema(() =>
  z.enum(['NOT_STARTED', 'ACTIVE', 'COMPLETED', 'BLOCKED', 'NEEDS_REVIEW']),
);
export type WorkStatus = z.infer<typeof WorkStatus>;

/** The kinds of objects that crews work on. */
export const WorkObjectKind = lazySchema(() => z.enum(['Kvz', 'Muffe', 'Pop']));
export type WorkObjectKind = z.infer<typeof WorkObjectKind>;

/** Set on the device where the overlay of queued operations has changed the server's data. */
export const overlayMarks = {
  /** Whether the record was changed by an operation that the server hasn't confirmed yet. */
  local: z.boolean().optional(),
  /**
   * Whether the record was changed by an operation that the server confirmed only after it had issued the record.
   */
  confirmedOverlay: z.boolean().optional(),
};

const toUpperCase = (code: unknown) => (typeof code === 'string' ? code.toUpperCase() : code);

/** The author of a change or comment. */
const person = lazySchema(() => z.object({ id: looseNullish(uuid), name: shownName }));

/** A splice as the crew sees it: from a tube onto another tube, or onto an EVS position. */
export const WorkAssignment = lazySchema(() =>
  z.object({
    id: uuid,
    /** `POP_EVS_SPLICE` at a POP. */
    kind: looseNullish(z.string()),
    plan: looseNullish(z.object({ id: uuid.nullish(), status: anyCode<SplicePlanStatus>().nullish() })),
    sourceCableId: looseNullish(uuid),
    /** Display text of the cable, like `targetCable`. */
    sourceCable: looseNullish(z.string()),
    sourceTube: looseNullish(z.number()),
    targetCableId: looseNullish(uuid),
    targetCable: looseNullish(z.string()),
    targetTube: looseNullish(z.number()),
    fibers: looseNullish(z.number()),
    evs: looseNullish(z.number()),
    cassette: looseNullish(z.number()),
    position: looseNullish(z.preprocess(toUpperCase, PositionCode)),
    rezizRange: looseNullish(z.string()),
    progress: z.object({
      completed: z.boolean(),
      startedAt: stringOrEmpty.nullish(),
      version: Version,
      updatedAt: looseNullish(z.string()),
      updatedBy: looseNullish(person),
    }),
    /** Code of the reason why the splice can't be done yet. A reason in any other form also blocks the splice. */
    blocked: z
      .string()
      .nullish()
      .catch(({ value }) => (value ? 'UNKNOWN' : null)),
    /** The data that operations on the splice must contain. */
    offline: z
      .object({
        objectId: uuid,
        plan: looseNullish(OperationPlan.strip()),
        dependencyKvzIds: looseNullish(z.array(uuid)),
      })
      .nullish(),
    ...overlayMarks,
  }),
);
export type WorkAssignment = z.infer<typeof WorkAssignment>;

export const WorkProgress = lazySchema(() =>
  partOrEmpty({ percent: looseNullable(z.number()), planningComplete: looseOptional(z.boolean()) }),
);
export type WorkProgress = z.infer<typeof WorkProgress>;

/** A cabinet, closure or POP, with the work to be done there. */
export const WorkObject = lazySchema(() =>
  z.object({
    id: uuid,
    kind: WorkObjectKind,
    /** Label and address can contain record ids, which must be removed before display. */
    label: stringOrEmpty,
    address: looseNullish(z.string()),
    latitude: z.number().nullish(),
    longitude: z.number().nullish(),
    /**
     * A status that this version doesn't know is kept, to be counted and shown as it is. A missing one becomes
     * `NEEDS_REVIEW`, for which the client derives a status from the work done.
     */
    status: anyCode<WorkStatus>().catch('NEEDS_REVIEW'),
    progress: WorkProgress,
    /** Whether the approved splice plan has changed, so that it must be reviewed before work continues. */
    planNeedsReview: z.boolean().optional(),
    isHouseDistribution: z.boolean().optional(),
    houseDropDocumentation: z.array(HouseDrop).optional(),
    assignee: z.object({ id: uuid, name: shownName }).nullish(),
    assignmentVersion: Version.optional(),
    /** Only set for a POP. */
    installationComplete: z.boolean().optional(),
    installationVersion: Version.optional(),
    plannedCassettes: z.number().nullish(),
    installedCassettes: z.number().nullish(),
    components: z
      .array(z.object({ kind: z.string(), done: z.number(), total: z.number().optional() }))
      .optional(),
    assignments: readableRows(WorkAssignment).optional(),
    updatedAt: looseNullish(z.string()),
    ...overlayMarks,
  }),
);
export type WorkObject = z.infer<typeof WorkObject>;

/** The user who is to work on an object. Null if nobody is. */
export const AssigneeInput = lazySchema(() =>
  z.strictObject({ assigneeId: uuid.nullable(), version: Version }),
);
export type AssigneeInput = z.infer<typeof AssigneeInput>;

/** Number of objects of one kind, in total and by progress. */
export const WorkObjectCounts = lazySchema(() =>
  z.object({
    total: z.number(),
    notStarted: z.number().optional(),
    installationComplete: z.number().optional(),
    ready: z.number().optional(),
    weldingActive: z.number().optional(),
    completed: z.number().optional(),
  }),
);
export type WorkObjectCounts = z.infer<typeof WorkObjectCounts>;

export const WorkComment = lazySchema(() =>
  z.object({
    id: uuid,
    objectId: uuid.nullish(),
    author: partOrEmpty(person.shape),
    createdAt: stringOrEmpty,
    text: stringOrEmpty,
  }),
);
export type WorkComment = z.infer<typeof WorkComment>;

export const WorkActivity = lazySchema(() =>
  z.object({ id: uuid, actor: partOrEmpty(person.shape), action: stringOrEmpty, createdAt: stringOrEmpty }),
);
export type WorkActivity = z.infer<typeof WorkActivity>;

/** The progress of a project in numbers, as shown on the home page, on project cards and on tiles. */
export const WorkFigures = lazySchema(() =>
  z.object({
    overall: WorkProgress,
    /** Number of objects by `WorkStatus`. */
    counts: z.record(z.string(), z.number()),
    /** By `WorkObjectKind`. */
    objectCounts: z.record(z.string(), WorkObjectCounts),
  }),
);
export type WorkFigures = z.infer<typeof WorkFigures>;

/** The progress of a whole project, with its objects, activity and comments. */
export const WorkSummary = lazySchema(() =>
  WorkFigures.extend({
    updatedAt: z.string().optional(),
    weldCounts: z.object({ total: z.number() }).optional(),
    objects: z.array(WorkObject),
    /** Total length of the filtered list. `objects` is one page of it. */
    total: z.number().optional(),
    activity: z.array(WorkActivity),
    comments: z.array(WorkComment),
  }),
);
export type WorkSummary = z.infer<typeof WorkSummary>;
