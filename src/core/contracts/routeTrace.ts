import { z } from 'zod';
import { flagOrFalse, listOrEmpty, looseNullish, looseOptional, stringOrEmpty } from './answerFields.ts';

const text = z.string().nullable().default(null);
const number = z.number().nullable().default(null);

/** The kinds of objects from which a signal path can be traced. */
export const TraceKind = z.enum(['Kvz', 'Muffe', 'Pop', 'CableConnection']);
export type TraceKind = z.infer<typeof TraceKind>;

export const ROUTE_STATUSES = [
  'COMPLETE',
  'IN_PROGRESS',
  'NOT_STARTED',
  'BLOCKED',
  'RESERVE',
  'INCOMPLETE',
  'CONFLICT',
] as const;
export type RouteStatus = (typeof ROUTE_STATUSES)[number];

export const STEP_STATES = [
  'COMPLETED',
  'STARTED',
  'NOT_STARTED',
  'BLOCKED',
  'RESERVE',
  'UNPLANNED',
  'CONFLICT',
] as const;
export type StepState = (typeof STEP_STATES)[number];

/** The duct that contains one end of a cable. */
export const TraceMicroduct = z.object({
  bundle: z.string(),
  number: z.number(),
  color: z.string(),
  identifier: text,
});
export type TraceMicroduct = z.infer<typeof TraceMicroduct>;

/** Whether the device knows the object only from its cable, without its state. Never set by the server. */
const isMissing = z.boolean().optional();

const KvzStep = z.object({
  type: z.literal('KVZ'),
  id: z.string(),
  isMissing,
  label: z.string(),
  address: text,
  ready: flagOrFalse,
  installationComplete: flagOrFalse,
});

const CableStep = z.object({
  type: z.literal('CABLE'),
  id: z.string(),
  label: z.string(),
  cableColor: text,
  rezizCount: number,
  tubeId: stringOrEmpty,
  tubeNumber: z.number(),
  tubePrefix: z.string(),
  calculatedLength: text,
  microductA: TraceMicroduct.nullable().default(null),
  microductB: TraceMicroduct.nullable().default(null),
});

const splice = {
  isMissing,
  /** Null if no splice is planned. */
  assignmentId: text,
  /** One of `STEP_STATES`. A newer server may send others. */
  state: z.string(),
  blockedReason: text,
};

const MuffeStep = z.object({
  type: z.literal('MUFFE'),
  id: z.string(),
  schachtNumber: stringOrEmpty,
  designation: stringOrEmpty,
  label: z.string(),
  address: text,
  /** Whether the path only passes through this closure. False for the closure that supplies the cabinet. */
  isTransit: flagOrFalse,
  /** Where the tube leads from this closure without another cable, if that is documented. */
  house: z.string().optional(),
  ...splice,
  sourceTube: number,
  targetTube: number,
});

const PopStep = z.object({
  type: z.literal('POP_EVS'),
  popId: z.string(),
  popLabel: z.string(),
  popAddress: text,
  ...splice,
  evsNumber: number,
  cassette: number,
  position: text,
  rezizRange: text,
});

export const RouteStep = z.discriminatedUnion('type', [KvzStep, CableStep, MuffeStep, PopStep]);
export type RouteStep = z.infer<typeof RouteStep>;

/** One signal path, from the cabinet towards the POP. It may reach only one of them, or neither. */
export const TracedRoute = z.object({
  id: z.string(),
  /** One of `ROUTE_STATUSES`. A newer server may send others. */
  status: z.string(),
  kvz: z.object({ id: z.string(), label: z.string(), address: text, ready: flagOrFalse }).nullable(),
  pop: z.object({ id: z.string(), label: z.string(), address: text }).nullable(),
  evs: z.object({ number: z.number(), cassette: number, position: text, rezizRange: text }).nullable(),
  transitMuffeCount: z.number(),
  completedSplices: z.number(),
  totalSplices: z.number(),
  blockedReasons: listOrEmpty(z.string()),
  warnings: listOrEmpty(z.string()),
  steps: z.array(RouteStep),
  /** Cables that continue into each other without a splice. Only the server knows them. */
  continuities: z
    .array(
      z.object({
        sourceCableId: z.string(),
        sourceLabel: z.string(),
        targetCableId: z.string(),
        targetLabel: z.string(),
      }),
    )
    .default([]),
});
export type TracedRoute = z.infer<typeof TracedRoute>;

export const BundleLayoutCable = z.object({
  cableId: z.string(),
  cableLabel: z.string(),
  cableColor: text,
  rezizCount: number,
  /** Tubes with exactly one planned splice and no reserve. */
  workingBds: z.array(z.object({ number: z.number() })),
  reserveBds: z.array(
    z.object({ number: z.number(), reserveStatus: z.string(), referenceEvsNumber: number, note: text }),
  ),
  /** Tubes with several planned uses, or with none. */
  ambiguousBds: z.array(z.object({ number: z.number(), reason: stringOrEmpty })),
  workingCount: z.number(),
  reserveCount: z.number(),
  totalCount: z.number(),
  needsProjectCheck: z.boolean(),
  reasons: z.array(z.string()),
});
export type BundleLayoutCable = z.infer<typeof BundleLayoutCable>;

/** How the tubes of a cabinet's cables are used. */
export const BundleLayout = z.object({
  kvzId: z.string(),
  kvzNumber: z.string(),
  kvzAddress: text,
  cables: z.array(BundleLayoutCable),
  totals: z.object({
    cables: z.number(),
    workingCount: z.number(),
    reserveCount: z.number(),
    totalCount: z.number(),
    needsProjectCheck: z.boolean(),
  }),
});
export type BundleLayout = z.infer<typeof BundleLayout>;

/** The signal paths through one object, traced by the server or on the device. */
export const RouteTrace = z.object({
  projectId: stringOrEmpty,
  root: looseOptional(z.object({ kind: TraceKind, id: z.string(), label: z.string() })),
  /** `DEVICE_TRACE` if the paths were traced on the device. */
  source: z.string(),
  /** Whether the device has only a part of the project. */
  partialOffline: flagOrFalse,
  summary: looseOptional(
    z.object({
      totalRoutes: z.number(),
      completeToPop: z.number(),
      completeToKvz: z.number(),
      withTransitMuffe: z.number(),
      reserves: z.number(),
      blocked: z.number(),
      incomplete: z.number(),
      conflicts: z.number(),
    }),
  ),
  routes: z.array(TracedRoute),
  warnings: listOrEmpty(z.string()),
  /** Only sent for a cabinet, if the request has no filters. */
  bdLayout: looseNullish(BundleLayout),
});
export type RouteTrace = z.infer<typeof RouteTrace>;
export const DEVICE_TRACE = 'OFFLINE_PACKAGE_V1';
