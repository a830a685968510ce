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
import { CableSide, type ColorCode, EndpointType, PositionCode, SplicePlanStatus } from './enumerations.ts';
import { lineText, note, reachedPoint, uuid, Version } from './fields.ts';

const address = lineText(1, 500);
const placeNumber = lineText(1, 100);

/** A manhole; the server gives one without a number an internal one. */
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

/** A closure in the manhole that is named by id or number, or in a new one. */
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

/** How a cable looks, and what people call it. */
const cableLook = {
  id: uuid,
  cableDesignation: looseNullable(z.string()),
  cableColor: looseNullish(anyCode<ColorCode>()),
  rezizCount: looseNullable(z.number()),
};

/** Their order tells the sides where nothing else does. */
const cableEnds = listOrEmpty(
  z.object({
    side: looseOptional(CableSide),
    endpoint: z.object({ id: uuid, type: EndpointType, label: stringOrEmpty, address: stringOrEmpty }),
  }),
).transform((ends) => ends.map((end, index) => ({ ...end, side: end.side ?? (index === 0 ? 'A' : 'B') })));

/** A cable with what its cabinet uses of it, if it ends at one. */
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
  /** The tubes in use at the cabinet's end, by their numbers. */
  kvzActiveGroups: listOrEmpty(z.int()),
  kvzPlanVersion: looseOptional(Version),
});
export type PlanningCable = z.infer<typeof PlanningCable>;

/** Which tubes of a cable its cabinet uses; the others are the cabinet's reserve. */
export const KvzPlanInput = z.strictObject({
  /** Of this choice; none before the first. */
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

/** What there is to plan at a closure or POP. */
const workspace = {
  cables: listOrEmpty(PlanningCable),
  tubes: listOrEmpty(PlanningTube),
  reserves: listOrEmpty(z.object({ tubeId: uuid })),
  /** The draft, else the plan in force. */
  plan: z
    .object({
      id: uuid,
      version: Version,
      status: SplicePlanStatus,
      replacesPlanId: uuid.nullish(),
      technicalChangeId: uuid.nullish(),
    })
    .nullable(),
  validation: z.object({ valid: z.boolean(), errors: listOrEmpty(z.string()) }).nullable(),
};

export const MuffeWorkspace = z.object({
  ...workspace,
  owner: z.object(muffePlace),
  assignments: listOrEmpty(
    z.object({
      id: uuid,
      sourceTubeId: uuid,
      targetTubeId: uuid,
      sourceTube,
      targetTube: z.object({ number: z.number() }),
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
      evs: z.object({ number: z.number() }).nullish(),
      cassette: z.object({ number: z.number() }).nullish(),
      position: z.object({ code: PositionCode }).nullish(),
    }),
  ),
});
export type PopWorkspace = z.infer<typeof PopWorkspace>;

/** The plan as somebody saw it, none where there was none; and the request, so that a repeat changes nothing. */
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

/** The splice units that can take tubes, a window of them at a time. */
export const EvsOptionsWindow = z.object({
  from: z.number(),
  pageSize: z.number(),
  to: z.number(),
  maximumNumber: z.number(),
  /** Where more follow. */
  nextFrom: z.number().nullish(),
  options: z.array(
    z.object({
      number: z.number(),
      state: anyCode<'NEW' | 'EXISTING' | 'UNAVAILABLE'>(),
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
  /** Of each tube, with its place where somebody chose that by hand. */
  choices: z
    .array(EvsChoice.or(z.strictObject({ sourceTubeId: uuid })))
    .min(1)
    .max(2048),
});
export type AutoAssignInput = z.infer<typeof AutoAssignInput>;

export const AutoAssignSaveInput = AutoAssignInput.extend({ token: z.string(), requestId: uuid });
export type AutoAssignSaveInput = z.infer<typeof AutoAssignSaveInput>;

export const AutoAssignPreview = z.object({
  /** Without an id the EVS is created by the save. */
  items: z.array(z.object({ ...placement, evsId: uuid.nullish() })),
  token: z.string(),
});
export type AutoAssignPreview = z.infer<typeof AutoAssignPreview>;

export const GROUP_STATES = ['UNASSIGNED', 'SPLICE', 'RESERVE', 'NOT_APPLICABLE'] as const;

/** How the approved plan of a closure or POP uses the tubes of a cable. */
export const CableDistribution = z.object({
  cable: z.object({ label: stringOrEmpty, kvzId: reachedPoint, popId: reachedPoint }),
  plan: z.object({ status: SplicePlanStatus }).nullish(),
  /** Whether the cable ends there. */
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

/** Where a cable's fibres come from, as far as that is confirmed. */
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
