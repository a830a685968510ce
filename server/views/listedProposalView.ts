/*
 * Builds the list row of a splice proposal, with its plan, the plan's owner and the tubes involved
 * already resolved. The category and the continuity flag are judged afresh from the project on
 * each call, so they can change while the proposal itself stays the same. cableTubeView supplies
 * the naming data for both the source and the target tube.
 */
import type { ListedProposal } from '../../src/core/contracts/documentPlanning.ts';
import { judgeProposal, mayLeadOn } from '../plans/judgeProposal.ts';
import { found } from '../Refusal.ts';
import type { ProposalRecord } from '../records/corrections.ts';
import { findCable } from '../records/findCable.ts';
import type { ProjectRecord } from '../records/project.ts';
import { reachedPoints } from '../records/reachedPoints.ts';

/** A proposal in the list that covers all plans. */
export function listedProposalView(project: ProjectRecord, proposal: ProposalRecord): ListedProposal {
  const { id, version, kind, state, planId, sourceTubeId, plannedEvsNumber } = proposal;
  const plan = found(project.plans.get(planId));
  // The owner's id is looked up among both closures and POPs, without checking the owner's kind.
  // The lookup that misses gives undefined, which becomes null in the row.
  const muffe = project.muffen.get(plan.ownerId);
  const pop = project.pops.get(plan.ownerId);
  // Target tube and EVS number exist only on certain kinds of proposal, so the kind must be
  // checked before they are read. Other kinds get null.
  const targetTubeId = proposal.kind === 'PAIR' ? proposal.targetTubeId : null;
  const isReserve = proposal.kind === 'RESERVE';
  // mayLeadOn is only asked for reserves. For other kinds reserveContinuityRequired is false.
  return {
    ...{ id, version, proposalKind: kind, reviewCategory: judgeProposal(project, proposal), state, planId },
    plan: {
      status: plan.status,
      pop: pop ? { id: pop.id, designation: pop.designation } : null,
      muffe: muffe
        ? {
            ...{ id: muffe.id, designation: muffe.designation },
            schacht: placeView(found(project.schachts.get(muffe.schachtId))),
          }
        : null,
    },
    ...{ sourceTubeId, sourceTube: cableTubeView(project, sourceTubeId) },
    ...{ targetTubeId, targetTube: targetTubeId === null ? null : cableTubeView(project, targetTubeId) },
    evsNumber: proposal.kind === 'EVS' ? proposal.evsNumber : null,
    planningContext: {
      plannedEvsNumber,
      reserveContinuityRequired: isReserve && mayLeadOn(project, proposal),
    },
  };
}

/**
 * Passes on only the number and address, so the other fields of the manhole stay out of the list.
 */
function placeView({ number, address }: { readonly number: string; readonly address: string }) {
  return { number, address };
}

/** A tube with the names of its cable. */
export function cableTubeView(project: ProjectRecord, tubeId: string): ListedProposal['sourceTube'] {
  // findCable is used here instead of project.cables, as for the tube labels in listObjects.
  const { number, rezizCount, cableId } = found(project.tubes.get(tubeId));
  const cable = found(findCable(project, cableId));
  const { cableDesignation, lineIdentifier } = cable;
  const connection = { cableDesignation, lineIdentifier, ...reachedPoints(cable) };
  return { number, rezizCount, connection };
}
