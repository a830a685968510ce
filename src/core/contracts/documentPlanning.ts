import { z } from 'zod';
import { SPLICE_PROPOSAL_STATES } from './editing.ts';
import { SplicePlanStatus } from './enumerations.ts';
import { listOf, reachedKvz, trimmedText, uuid, Version } from './fields.ts';
import { PlanningEvs } from './planning.ts';

const schacht = z.object({ number: z.string(), address: z.string() });

/** Closures and POPs that splices can be proposed for. The list tells no total. */
export const PlanningOwners = z.object({
  muffen: z.array(
    z.object({
      id: uuid,
      designation: z.string(),
      schacht,
      splicePlans: z.array(z.object({ id: uuid, revision: z.number(), status: SplicePlanStatus })),
    }),
  ),
  pops: z.array(z.object({ id: uuid, designation: z.string(), address: z.string().nullable() })),
  hasNext: z.boolean(),
});
export type PlanningOwners = z.infer<typeof PlanningOwners>;

/** An applied import that proposals can be taken from. */
export const PlanningSource = z.object({
  id: uuid,
  jobId: uuid,
  createdAt: z.string(),
  document: z.object({ title: z.string(), documentVersion: z.string() }),
});
export type PlanningSource = z.infer<typeof PlanningSource>;
export const PlanningSourcePage = listOf(PlanningSource);

export const PROPOSAL_KINDS = ['PAIR', 'EVS', 'RESERVE'] as const;
export const PROPOSAL_CATEGORIES = ['PROPOSED', 'REVIEW', 'CONFLICT'] as const;
export type ProposalCategory = (typeof PROPOSAL_CATEGORIES)[number];

const owner = { ownerType: z.enum(['Muffe', 'Pop']), ownerId: uuid, applicationId: uuid };
const reason = trimmedText(3, 4000);

export const PlanningPreviewInput = z.strictObject(owner);
export type PlanningPreviewInput = z.infer<typeof PlanningPreviewInput>;
export const PlanningGenerateInput = z.strictObject({ ...owner, token: z.string(), reason });
export type PlanningGenerateInput = z.infer<typeof PlanningGenerateInput>;

/** What an import would propose for one closure or POP. */
export const PlanningPreview = z.object({
  sourceDocumentId: uuid,
  candidates: z.array(
    z.object({
      key: z.string(),
      kind: z.enum(PROPOSAL_KINDS),
      category: z.enum(PROPOSAL_CATEGORIES),
      /** It was proposed before. */
      existingId: uuid.nullish(),
      context: z.object({
        incomingCable: z.string().nullish(),
        hk: z.number().nullish(),
        incomingFibers: z.number().nullish(),
        outgoingCable: z.string().nullish(),
        bd: z.number().nullish(),
        outgoingFibers: z.number().nullish(),
        plannedEvsNumber: z.number().nullish(),
      }),
    }),
  ),
  /** What nothing could be made of. */
  diagnostics: z.array(
    z.object({ sourceKey: z.string(), category: z.enum(PROPOSAL_CATEGORIES), reason: z.string() }),
  ),
  /** The plan in force needs a new revision first. */
  requiresRevision: z.boolean(),
  token: z.string(),
});
export type PlanningPreview = z.infer<typeof PlanningPreview>;

const cable = z.object({
  cableDesignation: z.string().nullable(),
  lineIdentifier: z.string(),
  kvzId: reachedKvz,
});
const tube = z.object({ number: z.number(), rezizCount: z.number(), connection: cable });

/** A proposed splice or reserve of any closure or POP. */
export const ListedProposal = z.object({
  id: uuid,
  version: Version,
  proposalKind: z.enum(PROPOSAL_KINDS),
  reviewCategory: z.enum(PROPOSAL_CATEGORIES),
  state: z.enum(SPLICE_PROPOSAL_STATES),
  planId: uuid,
  plan: z.object({
    status: SplicePlanStatus,
    pop: z.object({ id: uuid, designation: z.string() }).nullish(),
    muffe: z.object({ id: uuid, designation: z.string(), schacht }).nullish(),
  }),
  sourceTubeId: uuid,
  sourceTube: tube,
  targetTubeId: uuid.nullish(),
  targetTube: tube.nullish(),
  evsNumber: z.number().nullish(),
  planningContext: z
    .object({ plannedEvsNumber: z.number().nullish(), reserveContinuityRequired: z.boolean().nullish() })
    .nullish(),
});
export type ListedProposal = z.infer<typeof ListedProposal>;
export const ListedProposalPage = listOf(ListedProposal);

export const ProposalReviewInput = z.strictObject({
  version: Version,
  planVersion: Version,
  action: z.enum(['ACCEPT', 'REJECT', 'SUPERSEDE']),
  reason,
  sourceTubeId: uuid.optional(),
  targetTubeId: uuid.optional(),
  evsId: uuid.optional(),
  cassetteId: uuid.optional(),
  positionId: uuid.optional(),
});
export type ProposalReviewInput = z.infer<typeof ProposalReviewInput>;

export const SiteReviewInput = z.strictObject({ version: Version, reason });
export type SiteReviewInput = z.infer<typeof SiteReviewInput>;

/** An EVS with who claims its positions. */
export const EvsOccupancy = PlanningEvs.extend({
  /** Proposals on it that nobody has settled. */
  unconfirmed: z.number(),
  positions: z.array(
    PlanningEvs.shape.positions.element.extend({
      /** First and last fibre on the whole EVS. */
      rezizRange: z.tuple([z.number(), z.number()]),
      proposalIds: z.array(uuid),
      assignments: z.array(z.object({ sourceTube: tube })),
    }),
  ),
});
export type EvsOccupancy = z.infer<typeof EvsOccupancy>;
export const EvsOccupancyPage = listOf(EvsOccupancy);
