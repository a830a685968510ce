import type { EvsOccupancy } from '../../src/core/contracts/documentPlanning.ts';
import { findProposedPosition } from '../plans/checkProposal.ts';
import { networkFor } from '../plans/networkFor.ts';
import { found } from '../Refusal.ts';
import type { EvsProposalRecord, ProposalRecord } from '../records/corrections.ts';
import { findActivePlan, findDraft } from '../records/findPlan.ts';
import type { EvsRecord } from '../records/network.ts';
import type { AssignmentRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { fiberRanges } from './assignmentView.ts';
import { cableTubeView } from './listedProposalView.ts';

type PositionState = EvsOccupancy['positions'][number]['state'];

/** The positions of an EVS, with the splices and proposals that claim each of them. */
export function planningEvsView(project: ProjectRecord, evs: EvsRecord): EvsOccupancy {
  const { id, number, version, popId, occupancyConfirmedAt, cassettes } = evs;
  const proposals = listProposed(project, evs);
  const splices = listSplices(project, popId);
  return {
    id,
    number,
    version,
    popId,
    pop: { designation: found(project.pops.get(popId)).designation },
    occupancyConfirmedAt,
    unconfirmed: proposals.length,
    positions: cassettes.flatMap((cassette) =>
      cassette.positions.map((position) => {
        const { rezizFrom, rezizTo } = fiberRanges[position.code];
        const before = (cassette.number - 1) * fiberRanges.B.rezizTo;
        const claims = splices.filter(({ positionId }) => positionId === position.id);
        const proposalIds = proposals
          .filter((proposal) => findProposedPosition(project, proposal)?.position.id === position.id)
          .map((proposal) => proposal.id);
        const state = findState(claims, proposalIds.length);
        return {
          ...position,
          cassetteId: cassette.id,
          cassetteNumber: cassette.number,
          cassetteRezizRange: [rezizFrom, rezizTo],
          rezizRange: [before + rezizFrom, before + rezizTo],
          // A position without a splice may still be taken until somebody has checked it on site.
          state: occupancyConfirmedAt === null && state === 'FREE' ? 'UNKNOWN' : state,
          proposalIds,
          assignments: claims.map(({ sourceTubeId }) => ({
            sourceTube: cableTubeView(project, sourceTubeId),
          })),
        };
      }),
    ),
  };
}

/** The open proposals that name an EVS. */
function listProposed(
  { plans, proposals }: ProjectRecord,
  { popId, number }: EvsRecord,
): EvsProposalRecord[] {
  const isMeant = (proposal: ProposalRecord): proposal is EvsProposalRecord =>
    proposal.kind === 'EVS' &&
    proposal.state === 'OPEN' &&
    proposal.evsNumber === number &&
    plans.get(proposal.planId)?.ownerId === popId;
  return [...proposals.values()].filter(isMeant);
}

/**
 * Splices of the draft, or of the approved plan if there is no draft. Completed splices of the approved plan also
 * count, unless the draft's network no longer has their cable. Each tube counts once per position.
 */
function listSplices(project: ProjectRecord, popId: string): AssignmentRecord[] {
  const active = findActivePlan(project, popId)?.assignments ?? [];
  const draft = findDraft(project, popId);
  const { cables, tubes } = draft ? networkFor(project, draft) : project;
  const stays = ({ sourceTubeId }: AssignmentRecord) => cables.has(tubes.get(sourceTubeId)?.cableId ?? '');
  const finished = active.filter((splice) => splice.progress.completed && stays(splice));
  const splices = [...finished, ...(draft?.assignments ?? active)];
  const byClaim = new Map(
    splices.toReversed().map((splice) => [`${splice.sourceTubeId} ${splice.positionId}`, splice]),
  );
  return [...byClaim.values()].reverse();
}

function findState(claims: readonly AssignmentRecord[], proposalCount: number): PositionState {
  if (claims.length + proposalCount > 1) return 'CONFLICT';
  if (claims.some(({ progress }) => progress.completed)) return 'OCCUPIED';
  return claims.length + proposalCount > 0 ? 'RESERVED' : 'FREE';
}
