import { z } from 'zod';
import {
  anyCode,
  flagOrFalse,
  listOrEmpty,
  looseNullable,
  looseNullish,
  numberOrZero,
  partOrEmpty,
  shownPageOf,
  stringOrEmpty,
} from './answerFields.ts';
import type { SpliceProposalState } from './editing.ts';
import { PositionCode, type SplicePlanStatus } from './enumerations.ts';
import { reachedPoint, reason, uuid, Version } from './fields.ts';
import { EVS_POSITION_STATES } from './planning.ts';

const schacht = partOrEmpty({ number: stringOrEmpty, address: stringOrEmpty });
const planStatus = anyCode<SplicePlanStatus>().catch('DRAFT');
const maybeNumber = looseNullish(z.number());
const maybeId = looseNullish(z.string());

/** Closures and POPs for which splices can be proposed. The server sends no total for this list. */
export const PlanningOwners = z.object({
  muffen: listOrEmpty(
    z.object({
      id: z.string(),
      designation: stringOrEmpty,
      schacht,
      splicePlans: listOrEmpty(z.object({ id: stringOrEmpty, revision: numberOrZero, status: planStatus })),
    }),
  ),
  pops: listOrEmpty(
    z.object({ id: z.string(), designation: stringOrEmpty, address: looseNullable(z.string()) }),
  ),
  hasNext: flagOrFalse,
});
export type PlanningOwners = z.infer<typeof PlanningOwners>;

/** An applied import from which splices can be proposed. */
export const PlanningSource = z.object({
  id: z.string(),
  /** The analysis that the import is based on. The audit lists its findings. */
  jobId: stringOrEmpty,
  createdAt: stringOrEmpty,
  document: partOrEmpty({ title: stringOrEmpty, documentVersion: stringOrEmpty }),
});
export type PlanningSource = z.infer<typeof PlanningSource>;
export const PlanningSourcePage = shownPageOf(PlanningSource);

export const PROPOSAL_KINDS = ['PAIR', 'EVS', 'RESERVE'] as const;
export const PROPOSAL_CATEGORIES = ['PROPOSED', 'REVIEW', 'CONFLICT'] as const;
export type ProposalCategory = (typeof PROPOSAL_CATEGORIES)[number];

const owner = { ownerType: z.enum(['Muffe', 'Pop']), ownerId: uuid, applicationId: uuid };

export const PlanningPreviewInput = z.strictObject(owner);
export type PlanningPreviewInput = z.infer<typeof PlanningPreviewInput>;
export const PlanningGenerateInput = z.strictObject({ ...owner, token: z.string(), reason });
export type PlanningGenerateInput = z.infer<typeof PlanningGenerateInput>;

const proposalCategory = anyCode<ProposalCategory>().catch('REVIEW');
/** A kind that this version doesn't know is treated as a reserve, which users can only accept individually. */
const proposalKind = z.enum(PROPOSAL_KINDS).catch('RESERVE');

/** The splices and reserves that an import would propose for one closure or POP. */
export const PlanningPreview = z.object({
  sourceDocumentId: stringOrEmpty,
  candidates: listOrEmpty(
    z.object({
      key: stringOrEmpty,
      kind: proposalKind,
      category: proposalCategory,
      /** Id of an earlier proposal of the same splice. */
      existingId: maybeId,
      context: partOrEmpty({
        incomingCable: maybeId,
        hk: maybeNumber,
        incomingFibers: maybeNumber,
        outgoingCable: maybeId,
        bd: maybeNumber,
        outgoingFibers: maybeNumber,
        plannedEvsNumber: maybeNumber,
      }),
    }),
  ),
  /** Parts of the import that led to no proposal, with the reasons. */
  diagnostics: listOrEmpty(
    z.object({ sourceKey: stringOrEmpty, category: proposalCategory, reason: stringOrEmpty }),
  ),
  /** Whether the active plan needs a new revision before anything can be proposed. */
  requiresRevision: flagOrFalse,
  token: z.string(),
});
export type PlanningPreview = z.infer<typeof PlanningPreview>;

const cable = {
  cableDesignation: looseNullable(z.string()),
  lineIdentifier: stringOrEmpty,
  kvzId: reachedPoint.catch(null),
  popId: reachedPoint.catch(null),
};
const tubeFields = { number: numberOrZero, rezizCount: numberOrZero, connection: partOrEmpty(cable) };
const tube = partOrEmpty(tubeFields);

const planPop = z.object({ id: z.string(), designation: stringOrEmpty });
const planMuffe = z.object({ id: z.string(), designation: stringOrEmpty, schacht });

interface ProposalPlan {
  readonly status: SplicePlanStatus;
  readonly pop?: z.infer<typeof planPop> | null;
  readonly muffe?: z.infer<typeof planMuffe> | null;
}

/** The server may send only the id of the plan's closure or POP. */
const proposalPlan = partOrEmpty({
  status: planStatus,
  popId: maybeId,
  pop: looseNullish(planPop),
  muffeId: maybeId,
  muffe: looseNullish(planMuffe),
}).transform(
  ({ status, popId, pop, muffeId, muffe }): ProposalPlan => ({
    status,
    pop: pop ?? (popId ? planPop.parse({ id: popId }) : null),
    muffe: muffe ?? (muffeId ? planMuffe.parse({ id: muffeId }) : null),
  }),
);

/** A proposed splice or reserve, in the list for all closures and POPs of a project. */
export const ListedProposal = z.object({
  id: z.string(),
  version: numberOrZero,
  proposalKind,
  reviewCategory: proposalCategory,
  state: anyCode<SpliceProposalState>().catch('OPEN'),
  planId: stringOrEmpty,
  plan: proposalPlan,
  sourceTubeId: stringOrEmpty,
  sourceTube: tube,
  targetTubeId: maybeId,
  targetTube: looseNullish(z.object(tubeFields)),
  evsNumber: maybeNumber,
  planningContext: looseNullish(
    z.object({ plannedEvsNumber: maybeNumber, reserveContinuityRequired: looseNullish(z.boolean()) }),
  ),
});
export type ListedProposal = z.infer<typeof ListedProposal>;
export const ListedProposalPage = shownPageOf(ListedProposal);

/** The plan that a proposal belongs to, with all tubes that can be chosen for the splice. */
export const ProposalContext = z.object({
  plan: z.object({ version: Version.default(0) }),
  cables: listOrEmpty(
    z.object({ ...cable, tubes: listOrEmpty(z.object({ id: z.string(), number: numberOrZero })) }),
  ),
});
export type ProposalContext = z.infer<typeof ProposalContext>;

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

/** First and last fibre number. */
const fibers = listOrEmpty(numberOrZero);

/** An EVS with the proposals and splices that claim its positions. */
export const EvsOccupancy = z.object({
  id: z.string(),
  version: numberOrZero,
  number: numberOrZero,
  popId: stringOrEmpty,
  pop: partOrEmpty({ designation: stringOrEmpty }),
  /** Number of proposals for this EVS that are still open. */
  unconfirmed: numberOrZero,
  occupancyConfirmedAt: looseNullable(z.string()),
  positions: listOrEmpty(
    z.object({
      id: z.string(),
      cassetteId: stringOrEmpty,
      cassetteNumber: numberOrZero,
      code: PositionCode,
      /** A position in an unknown state can't be assigned. */
      state: z.enum(EVS_POSITION_STATES).catch('UNKNOWN'),
      /** Fibre numbers within the whole EVS. */
      rezizRange: fibers,
      /** Fibre numbers within the cassette. */
      cassetteRezizRange: fibers,
      proposalIds: listOrEmpty(stringOrEmpty),
      assignments: listOrEmpty(z.object({ sourceTube: tube })),
    }),
  ),
});
export type EvsOccupancy = z.infer<typeof EvsOccupancy>;
export const EvsOccupancyPage = shownPageOf(EvsOccupancy);
