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

/** Set on the device where a queued operation is laid over what the server sent. */
export const overlayMarks = {
  /** Changed by an operation that the server has not confirmed. */
  local: z.boolean().optional(),
  /** Changed by one that it confirmed after this record was issued. */
  confirmedOverlay: z.boolean().optional(),
};

const toUpperCase = (code: unknown) => (typeof code === 'string' ? code.toUpperCase() : code);

/** Whoever has changed or written something. */
const person = lazySchema(() => z.object({ id: looseNullish(uuid), name: shownName }));

/** One splice as the crew sees it: from a tube onto another tube, or onto a position of an EVS. */
export const WorkAssignment = lazySchema(() =>
  z.object({
    id: uuid,
    /** "POP_EVS_SPLICE" at a POP. */
    kind: looseNullish(z.string()),
    plan: looseNullish(z.object({ id: uuid.nullish(), status: anyCode<SplicePlanStatus>().nullish() })),
    sourceCableId: looseNullish(uuid),
    /** Display texts of the two cables. */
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
    /** Why it can't be done yet: a code. A reason of another form holds it up as well. */
    blocked: z
      .string()
      .nullish()
      .catch(({ value }) => (value ? 'UNKNOWN' : null)),
    /** What an operation on it has to carry. */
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

/** A cabinet, closure or POP with the work on it. */
export const WorkObject = lazySchema(() =>
  z.object({
    id: uuid,
    kind: WorkObjectKind,
    /** Both may hold identifiers that nobody should see. */
    label: stringOrEmpty,
    address: looseNullish(z.string()),
    latitude: z.number().nullish(),
    longitude: z.number().nullish(),
    /** One that this version doesn't know is counted and shown as it is. Without any, what is done tells it. */
    status: anyCode<WorkStatus>().catch('NEEDS_REVIEW'),
    progress: WorkProgress,
    /** The approved splice plan has changed since the work was handed out. */
    planNeedsReview: z.boolean().optional(),
    isHouseDistribution: z.boolean().optional(),
    houseDropDocumentation: z.array(HouseDrop).optional(),
    assignee: z.object({ id: uuid, name: shownName }).nullish(),
    assignmentVersion: Version.optional(),
    /** Of a POP. */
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

/** Who is to work on an object; null for nobody. */
export const AssigneeInput = lazySchema(() =>
  z.strictObject({ assigneeId: uuid.nullable(), version: Version }),
);
export type AssigneeInput = z.infer<typeof AssigneeInput>;

/** How many objects of one kind there are, and how far they have come. */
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

/** How far a project is, in figures: what home, cards and tiles show of it. */
export const WorkFigures = lazySchema(() =>
  z.object({
    overall: WorkProgress,
    /** Objects per `WorkStatus`. */
    counts: z.record(z.string(), z.number()),
    /** Per `WorkObjectKind`. */
    objectCounts: z.record(z.string(), WorkObjectCounts),
  }),
);
export type WorkFigures = z.infer<typeof WorkFigures>;

/** How a project's work stands as a whole. */
export const WorkSummary = lazySchema(() =>
  WorkFigures.extend({
    updatedAt: z.string().optional(),
    weldCounts: z.object({ total: z.number() }).optional(),
    objects: z.array(WorkObject),
    /** Of the filtered list that `objects` is a page of. */
    total: z.number().optional(),
    activity: z.array(WorkActivity),
    comments: z.array(WorkComment),
  }),
);
export type WorkSummary = z.infer<typeof WorkSummary>;
