import { z } from 'zod';
import {
  anyCode,
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseNullish,
  looseOptional,
  numberOrZero,
  partOrEmpty,
  stringOrEmpty,
} from './answerFields.ts';
import {
  CableSide,
  type ColorCode,
  type EndpointType,
  PositionCode,
  type SplicePlanStatus,
} from './enumerations.ts';
import { lineText, note, reachedPoint, uuid, Version } from './fields.ts';

const address = lineText(1, 500);
const placeNumber = lineText(1, 100);

/** A manhole. The server assigns an internal number if none is given. */
export const ManualSchachtInput = z.strictObject({
  address,
  number: placeNumber.optional(),
  note: note.default(null),
});
export type ManualSchachtInput = z.infer<typeof ManualSchachtInput>;

export const ManualKvzInput = z.strictObject({
  number: placeNumber,
  address,
  plannedCassettes: z.int().min(0).max(10_000),
  note: note.default(null),
});
export type ManualKvzInput = z.infer<typeof ManualKvzInput>;

/** A closure in an existing manhole, given by id or number, or in a new one. */
export const ManualMuffeInput = z.strictObject({
  address,
  designation: lineText(1, 100),
  note: note.default(null),
  schachtNote: note.default(null),
  schachtId: uuid.optional(),
  schachtNumber: placeNumber.optional(),
});
export type ManualMuffeInput = z.infer<typeof ManualMuffeInput>;

export const ListedKvz = z.object({ id: uuid, number: stringOrEmpty, address: stringOrEmpty });
export type ListedKvz = z.infer<typeof ListedKvz>;

const muffePlace = {
  designation: stringOrEmpty,
  schacht: partOrEmpty({ number: stringOrEmpty, address: stringOrEmpty }),
};
export const ListedMuffe = z.object({ id: uuid, ...muffePlace });
export type ListedMuffe = z.infer<typeof ListedMuffe>;

const popPlace = { designation: stringOrEmpty, address: looseNullable(z.string()) };
export const ListedPop = z.object({ id: uuid, ...popPlace });
export type ListedPop = z.infer<typeof ListedPop>;

/** The fields that name a cable and describe its appearance. */
const cableLook = {
  id: uuid,
  cableDesignation: looseNullable(z.string()),
  cableColor: looseNullish(anyCode<ColorCode>()),
  rezizCount: looseNullable(z.number()),
};

/** If the server sends no `side`, the first end is A and the second is B. */
const cableEnds = listOrEmpty(
  z.object({
    side: looseOptional(CableSide),
    endpoint: z.object({
      id: uuid,
      type: anyCode<EndpointType>(),
      label: stringOrEmpty,
      address: stringOrEmpty,
    }),
  }),
).transform((ends) => ends.map((end, index) => ({ ...end, side: end.side ?? (index === 0 ? 'A' : 'B') })));

/** A cable with the tubes that its cabinet uses, if the cable ends at one. */
export const PlanningCable = z.object({
  ...cableLook,
  version: Version,
  lineIdentifier: stringOrEmpty,
  fibersPerTube: looseNullable(z.number()),
  tubeCount: looseNullable(z.number()),
  ends: cableEnds,
  kvzId: looseNullable(uuid),
  muffeAId: looseNullable(uuid),
  muffeBId: looseNullable(uuid),
  popId: looseNullable(uuid),
  kvzPlanConfigured: flagOrFalse,
  /** Numbers of the tubes that are in use at the cabinet. */
  kvzActiveGroups: listOrEmpty(z.int()),
  kvzPlanVersion: looseOptional(Version),
});
export type PlanningCable = z.infer<typeof PlanningCable>;

/** Selects the tubes of a cable that its cabinet uses. The others become the cabinet's reserve. */
export const KvzPlanInput = z.strictObject({
  /** Version of the previous selection. Undefined for the first one. */
  version: Version.optional(),
  cableVersion: Version,
  activeGroups: z.array(z.int().min(1)).max(2048),
});
export type KvzPlanInput = z.infer<typeof KvzPlanInput>;

export const PlanningTube = z.object({
  id: uuid,
  connectionId: uuid,
  number: z.number(),
  rezizCount: z.number(),
});
export type PlanningTube = z.infer<typeof PlanningTube>;

const sourceTube = z.object({ connectionId: uuid, number: z.number() });

/** The planning data of a closure or POP. */
const workspace = {
  cables: listOrEmpty(PlanningCable),
  tubes: listOrEmpty(PlanningTube),
  reserves: listOrEmpty(z.object({ tubeId: uuid })),
  /** The draft if there is one, otherwise the active plan. */
  plan: z
    .object({
      id: uuid,
      version: Version,
      status: anyCode<SplicePlanStatus>(),
      replacesPlanId: uuid.nullish(),
      technicalChangeId: uuid.nullish(),
    })
    .nullable(),
  validation: z.object({ valid: z.boolean(), errors: listOrEmpty(z.string()) }).nullable(),
};

/** The position of a splice onto an EVS. */
const evsPosition = {
  evs: z.object({ number: z.number() }).nullish(),
  cassette: z.object({ number: z.number() }).nullish(),
  position: z.object({ code: PositionCode }).nullish(),
};

export const MuffeWorkspace = z.object({
  ...workspace,
  owner: z.object(muffePlace),
  assignments: listOrEmpty(
    z.object({
      id: uuid,
      sourceTubeId: uuid,
      /** Empty for a splice onto an EVS, which has a position instead of a target tube. */
      targetTubeId: stringOrEmpty,
      sourceTube,
      targetTube: z.object({ number: z.number() }).nullish(),
      ...evsPosition,
    }),
  ),
});
export type MuffeWorkspace = z.infer<typeof MuffeWorkspace>;

export const PopWorkspace = z.object({
  ...workspace,
  owner: z.object(popPlace),
  assignments: listOrEmpty(
    z.object({
      id: uuid,
      sourceTubeId: uuid,
      sourceTube,
      ...evsPosition,
    }),
  ),
});
export type PopWorkspace = z.infer<typeof PopWorkspace>;

/**
 * The plan as the user last saw it, or nulls if there was none. `requestId` makes a repeated request idempotent.
 */
const workspaceStep = { planId: uuid.nullable(), version: Version.nullable(), requestId: uuid };

const evsPlace = {
  evsNumber: z.int().min(1).max(1_000_000),
  cassetteNumber: z.int().min(1).max(3),
  code: PositionCode,
};
export const NumberedEvsPosition = z.object(evsPlace);
export type NumberedEvsPosition = z.infer<typeof NumberedEvsPosition>;

const EvsChoice = z.strictObject({ sourceTubeId: uuid, ...evsPlace });

export const MuffeSaveInput = z.strictObject({
  ...workspaceStep,
  pairs: z.array(z.strictObject({ sourceTubeId: uuid, targetTubeId: uuid })).max(2048),
  reserveTubeIds: z.array(uuid).max(65_536),
  evsChoices: z.array(EvsChoice).max(0),
});
export type MuffeSaveInput = z.infer<typeof MuffeSaveInput>;

export const PopSaveInput = z.strictObject({
  ...workspaceStep,
  popSelection: z.strictObject({
    connectionId: uuid,
    cableVersion: Version,
    activeTubeIds: z.array(uuid).max(2048),
    evsNumbers: z.array(evsPlace.evsNumber).max(2048),
    confirmAllReserve: z.boolean(),
  }),
  evsChoices: z.array(EvsChoice).max(2048),
  evsToken: z.string().optional(),
});
export type PopSaveInput = z.infer<typeof PopSaveInput>;

export const WorkspaceSaved = z.object({
  version: Version,
  validation: workspace.validation.optional(),
});
export type WorkspaceSaved = z.infer<typeof WorkspaceSaved>;

export const WorkspaceApprovalInput = z.strictObject({ planId: uuid, version: Version, requestId: uuid });
export type WorkspaceApprovalInput = z.infer<typeof WorkspaceApprovalInput>;

/** A part of the list of EVS that can take tubes. */
export const EvsOptionsWindow = z.object({
  from: z.number(),
  pageSize: z.number(),
  to: z.number(),
  maximumNumber: z.number(),
  /** The EVS number at which the next part begins. Null or missing if this is the last part. */
  nextFrom: z.number().nullish(),
  options: z.array(
    z.object({
      number: z.number(),
      state: z.enum(['NEW', 'EXISTING', 'UNAVAILABLE']).catch('UNAVAILABLE'),
      freeCount: numberOrZero,
      occupiedCount: numberOrZero,
      slots: listOrEmpty(NumberedEvsPosition),
    }),
  ),
});
export type EvsOptionsWindow = z.infer<typeof EvsOptionsWindow>;
export type EvsOption = EvsOptionsWindow['options'][number];

const placement = { sourceTubeId: uuid, group: z.number(), ...NumberedEvsPosition.shape };

export const PlacementPreview = z.object({
  items: z.array(z.object(placement)),
  reserveTubeIds: z.array(uuid),
  token: looseOptional(z.string()),
});
export type PlacementPreview = z.infer<typeof PlacementPreview>;

export const AutoAssignInput = z.strictObject({
  version: Version,
  /** The tubes to place. A tube has a position if the user has chosen one. */
  choices: z
    .array(EvsChoice.or(z.strictObject({ sourceTubeId: uuid })))
    .min(1)
    .max(2048),
});
export type AutoAssignInput = z.infer<typeof AutoAssignInput>;

export const AutoAssignSaveInput = AutoAssignInput.extend({ token: z.string(), requestId: uuid });
export type AutoAssignSaveInput = z.infer<typeof AutoAssignSaveInput>;

export const AutoAssignPreview = z.object({
  /** If `evsId` is missing, saving creates the EVS. */
  items: z.array(z.object({ ...placement, evsId: uuid.nullish() })),
  token: z.string(),
});
export type AutoAssignPreview = z.infer<typeof AutoAssignPreview>;

export const GROUP_STATES = ['UNASSIGNED', 'SPLICE', 'RESERVE', 'NOT_APPLICABLE'] as const;

/** How the approved plan of a closure or POP uses the tubes of a cable. */
export const CableDistribution = z.object({
  cable: z.object({ label: stringOrEmpty, kvzId: reachedPoint, popId: reachedPoint }),
  plan: z.object({ status: anyCode<SplicePlanStatus>() }).nullish(),
  /** Whether the cable ends at this closure or POP. */
  connected: flagOrFalse,
  topologyConfirmed: flagOrFalse,
  groups: listOrEmpty(
    z.object({
      id: uuid,
      number: z.number(),
      rezizCount: numberOrZero,
      state: anyCode<(typeof GROUP_STATES)[number]>(),
    }),
  ),
});
export type CableDistribution = z.infer<typeof CableDistribution>;

/** A cable with the path that its fibres take from their origin, as far as it is confirmed. */
export const CableWithPath = z.object({
  planningPath: z.object({
    state: stringOrEmpty,
    upstreamKnown: flagOrFalse,
    segments: listOrEmpty(
      z.object({
        ...cableLook,
        ends: listOrEmpty(z.object({ label: stringOrEmpty, address: stringOrEmpty })),
      }),
    ),
  }),
});
export type CableWithPath = z.infer<typeof CableWithPath>;
