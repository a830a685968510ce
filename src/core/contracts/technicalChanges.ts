import { z } from 'zod';
import { anyCode } from './answerFields.ts';
import { EndpointType, PlanCableRole, type SplicePlanStatus } from './enumerations.ts';
import { lineText, reason, uuid, Version } from './fields.ts';

export const TopologyMode = z.enum(['CORRECT', 'REPLACE']);
export type TopologyMode = z.infer<typeof TopologyMode>;

const TopologyPoint = z.strictObject({ type: EndpointType, id: uuid, microductId: uuid.nullable() });

const topologyFields = {
  /** Version of the cable. */
  version: Version,
  mode: TopologyMode,
  a: TopologyPoint,
  b: TopologyPoint,
  reason,
  newRole: PlanCableRole,
  /** At the new end points, the tubes are first planned as reserves. */
  reserveNewEnds: z.literal(true),
  swapSides: z.boolean(),
  orientationConfirmed: z.boolean(),
  replacementDesignation: lineText(1, 200).optional(),
};

export const TopologyInput = z.strictObject(topologyFields);
export type TopologyInput = z.infer<typeof TopologyInput>;

export const TopologyStageInput = z.strictObject({
  ...topologyFields,
  token: z.string(),
  confirmed: z.literal(true),
});
export type TopologyStageInput = z.infer<typeof TopologyStageInput>;

const PreviewedPoint = z.object({
  id: uuid,
  label: z.string(),
  duct: z.object({ identifier: z.string().nullable(), number: z.number().nullable() }).nullish(),
  microductId: uuid.nullable(),
});

const planOwner = { popId: uuid.nullish(), muffeId: uuid.nullish() };

/** The effects of a cable's new route on plans and completed work. */
export const TopologyPreview = z.object({
  a: PreviewedPoint,
  b: PreviewedPoint,
  plans: z.array(z.object({ id: uuid, revision: z.number(), ...planOwner })),
  completed: z.number(),
  reserves: z.array(z.object({ id: uuid, tubeId: uuid, note: z.string().nullable() })),
  reserveCount: z.number().optional(),
  comments: z.number(),
  commentDetails: z
    .array(z.object({ id: uuid, text: z.string(), author: z.object({ name: z.string() }) }))
    .optional(),
  conflicts: z.array(z.string()),
  token: z.string(),
});
export type TopologyPreview = z.infer<typeof TopologyPreview>;

export type TechnicalChangeState = 'DRAFT' | 'APPLIED' | 'CANCELLED';

/** A new route of a cable, with draft revisions of all plans that it affects. */
export const TechnicalChange = z.object({
  id: uuid,
  version: Version,
  mode: anyCode<TopologyMode>(),
  state: anyCode<TechnicalChangeState>(),
  reason: z.string(),
  connection: z.object({ cableDesignation: z.string().nullable(), lineIdentifier: z.string() }),
  plans: z.array(
    z.object({ id: uuid, revision: z.number(), status: anyCode<SplicePlanStatus>(), ...planOwner }),
  ),
});
export type TechnicalChange = z.infer<typeof TechnicalChange>;

export const ChangePreview = z.object({
  /** Whether all drafts are complete, so that they can be applied together. */
  valid: z.boolean(),
  plans: z.array(
    z.object({
      planId: uuid,
      comparison: z.object({
        unchanged: z.number(),
        changed: z.number(),
        removed: z.number(),
        added: z.number(),
        unchangedCompleted: z.number(),
        changedCompleted: z.number(),
      }),
      errors: z.array(z.string()),
    }),
  ),
  token: z.string(),
});
export type ChangePreview = z.infer<typeof ChangePreview>;

export const ChangeApplyInput = z
  .strictObject({
    version: Version,
    token: z.string(),
    confirmed: z.literal(true),
    /** Whether completed splices that the change doesn't affect stay completed. */
    carryUnchanged: z.boolean(),
    carryReason: reason.optional(),
  })
  .refine(({ carryUnchanged, carryReason }) => !carryUnchanged || carryReason !== undefined);
export type ChangeApplyInput = z.infer<typeof ChangeApplyInput>;

export const ChangeCancelInput = z.strictObject({
  version: Version,
  confirmed: z.literal(true),
  reason,
});
export type ChangeCancelInput = z.infer<typeof ChangeCancelInput>;
