/*
 * Turns the splices and reserves of an applied import into proposals on the plan of one closure or
 * POP. It gathers suggestions, drops those planned by hand, matches the rest with earlier
 * proposals and records a new proposal for each one left. The plan is the draft, a revision of the
 * active plan or a new draft, in this order. The returned function changes the project that it is
 * given, and preview and result come from the same pass.
 */
import type { PlanningPreview } from '../../src/core/contracts/documentPlanning.ts';
import type { PlanCableRole } from '../../src/core/contracts/enumerations.ts';
import type { Change } from '../Change.ts';
import { createDraft, includeCable } from '../changes/changeDraft.ts';
import { createRevision } from '../changes/createRevision.ts';
import { logActivity } from '../changes/logActivity.ts';
import type { PreviewedWrite } from '../changes/previewOnCopy.ts';
import { openProposal } from '../changes/recordProposal.ts';
import { judgeProposal } from '../plans/judgeProposal.ts';
import { networkFor } from '../plans/networkFor.ts';
import { chooseRole } from '../plans/workspacePlan.ts';
import { found, Refusal } from '../Refusal.ts';
import type { ProposalRecord, ReserveProposalRecord } from '../records/corrections.ts';
import { findActivePlan, findDraft } from '../records/findPlan.ts';
import { nameCable } from '../records/nameCable.ts';
import type { TubeRecord } from '../records/network.ts';
import type { PlanOwner, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { listSuggestions, type Suggestion } from './listSuggestions.ts';

export interface ProposedSplices {
  readonly created: number;
  /** Number of suggestions that had been proposed before. */
  readonly reused: number;
}

/**
 * Proposes the splices and reserves of an import for the draft of a closure or POP. If the object has no plan yet,
 * a draft is created.
 */
export function proposeSplices(
  owner: PlanOwner,
  applicationId: string,
  change: Change,
  reason?: string,
): PreviewedWrite<Omit<PlanningPreview, 'token'>, ProposedSplices> {
  return (project) => {
    found((owner.ownerKind === 'Pop' ? project.pops : project.muffen).get(owner.ownerId));
    const application = found(project.importApplications.get(applicationId));
    if (application.status !== 'APPLIED') throw new Refusal(409, 'PLANNING_REVIEW_REQUIRED');
    const draft = findDraft(project, owner.ownerId);
    const network = draft ? networkFor(project, draft) : project;
    const { suggestions, diagnostics } = listSuggestions(network, application, owner);
    // Only looked up without a draft, so that `active` also tells below that a revision is
    // required.
    const active = draft === undefined ? findActivePlan(project, owner.ownerId) : undefined;
    // An approved plan needs a revision first. It is created for the preview only: the write is refused below.
    const plan =
      draft ?? (active ? createRevision(project, change, active) : createDraft(project, change, owner, null));
    // Collects the proposals once, before the loop adds any, so new ones aren't taken for earlier
    // ones.
    const findKnown = knownAt(project, plan);
    // A suggestion with an earlier proposal stays in the list even if its splice is in the plan by
    // now.
    const open = suggestions.filter((one) => findKnown(one) !== undefined || !isPlanned(project, plan, one));
    const candidates: PlanningPreview['candidates'][number][] = [];
    let created = 0;
    for (const suggestion of open) {
      const existing = findKnown(suggestion);
      if (existing === undefined) created += 1;
      const proposal = existing ?? addProposal(project, plan, change, suggestion, reason);
      candidates.push({
        ...{ key: suggestion.key, kind: suggestion.kind, existingId: existing?.id ?? null },
        category: judgeProposal(project, proposal),
        context: describe(project, suggestion),
      });
    }
    const requiresRevision = active !== undefined;
    const preview = { sourceDocumentId: application.documentId, candidates, diagnostics, requiresRevision };
    if (requiresRevision) return { preview, blocker: 'PLANNING_REVIEW_REQUIRED' };
    // Of five suggestions with one planned by hand and one proposed before, four are open, three
    // are created and one is reused.
    return { preview, result: { created, reused: open.length - created } };
  };
}

/**
 * Finds an earlier proposal for the same tubes. It can belong to another plan of the object if it has been decided.
 */
function knownAt({ plans, proposals }: ProjectRecord, plan: PlanRecord) {
  // An open proposal counts only in this plan. One that was decided in any plan of the same object
  // counts too, so it isn't proposed again after a revision.
  const known = [...proposals.values()].filter(
    ({ planId, state }) =>
      planId === plan.id || (state !== 'OPEN' && plans.get(planId)?.ownerId === plan.ownerId),
  );
  // The key of the source is enough for a match. Otherwise kind and source tube have to agree, for
  // a PAIR also the target tube and for an EVS the number. A reserve needs no more than its tube.
  return ({ key, kind, source, target, evsNumber }: Suggestion) =>
    known.find(
      (proposal) =>
        proposal.sourceKey === key ||
        (proposal.kind === kind &&
          proposal.sourceTubeId === source.id &&
          (proposal.kind !== 'PAIR' || proposal.targetTubeId === target?.id) &&
          (proposal.kind !== 'EVS' || proposal.evsNumber === evsNumber)),
    );
}

/** Whether a suggestion has already been planned by hand. */
function isPlanned(
  project: ProjectRecord,
  { assignments, reserves }: PlanRecord,
  { kind, source, target, evsNumber }: Suggestion,
): boolean {
  if (kind === 'RESERVE') return reserves.some(({ tubeId }) => tubeId === source.id);
  // Without a target tube, only an assignment whose target is null matches. For kinds other than
  // PAIR, the EVS number has to agree as well.
  return assignments.some(
    ({ sourceTubeId, targetTubeId, evsId }) =>
      sourceTubeId === source.id &&
      targetTubeId === (target?.id ?? null) &&
      (kind === 'PAIR' || project.evs.get(evsId ?? '')?.number === evsNumber),
  );
}

function addProposal(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  suggestion: Suggestion,
  reason: string | undefined,
): ProposalRecord {
  const { kind, key, source, target, evsNumber, regionIds } = suggestion;
  // The cables of both tubes join the plan before the proposal is stored. Without a target the
  // source gets no fixed role, and `includeTube` chooses one unless the plan is for a POP.
  includeTube(project, plan, change, source, target === null ? undefined : 'INCOMING');
  if (target !== null) includeTube(project, plan, change, target, 'OUTGOING');
  const shared = {
    ...openProposal(plan, change, { sourceKey: key, regionIds, plannedEvsNumber: evsNumber }),
    sourceTubeId: source.id,
  };
  const proposal = makeProposal(shared, suggestion);
  project.proposals.set(proposal.id, proposal);
  plan.version += 1;
  plan.updatedAt = change.at;
  logActivity(project, change, 'SOURCE_PROPOSAL_RECORDED', 'SpliceProposal', proposal.id, { kind, reason });
  return proposal;
}

function makeProposal(
  shared: Omit<ReserveProposalRecord, 'kind'>,
  { kind, target, evsNumber, place }: Suggestion,
): ProposalRecord {
  // A suggestion may lack a target or a number, but a PAIR can't do without the one nor an EVS
  // without the other.
  if (kind === 'PAIR') return { ...shared, kind, targetTubeId: found(target).id };
  if (kind === 'RESERVE') return { ...shared, kind };
  return { ...shared, kind, evsNumber: found(evsNumber), ...place };
}

/** Adds the tube's cable to the plan, since a plan can only use tubes of its own cables. */
function includeTube(
  project: ProjectRecord,
  plan: PlanRecord,
  change: Change,
  { cableId }: TubeRecord,
  wanted: PlanCableRole | undefined,
): void {
  // A cable that is already planned keeps its role, even if another one is wanted here.
  if (plan.cables.some((planned) => planned.cableId === cableId)) return;
  const role =
    plan.ownerKind === 'Pop'
      ? null
      : (wanted ?? chooseRole(project, plan, found(project.cables.get(cableId))));
  // Reads the version at each call, since `addProposal` has incremented it for earlier
  // suggestions. At a POP the role is null and is left out.
  includeCable(project, plan, change, cableId, { version: plan.version, ...(role && { role }) });
}

function describe(
  project: ProjectRecord,
  { source, target, evsNumber }: Suggestion,
): PlanningPreview['candidates'][number]['context'] {
  const cableOf = ({ cableId }: TubeRecord) => nameCable(found(project.cables.get(cableId)));
  return {
    ...{ incomingCable: cableOf(source), hk: source.number, incomingFibers: source.rezizCount },
    ...(target && { outgoingCable: cableOf(target), bd: target.number, outgoingFibers: target.rezizCount }),
    plannedEvsNumber: evsNumber,
  };
}
