/*
 * Shows a splice proposal with a readable label for its source tube and the conflicts that
 * checkProposal finds at the time of the call.
 */
import type { SpliceProposal } from '../../src/core/contracts/editing.ts';
import { checkProposal } from '../plans/checkProposal.ts';
import { found } from '../Refusal.ts';
import type { EvsProposalRecord } from '../records/corrections.ts';
import type { ProjectRecord } from '../records/project.ts';
import { nameTubeWithCable } from './listObjects.ts';

/** Only open proposals can conflict with their plan. */
export function proposalView(project: ProjectRecord, proposal: EvsProposalRecord): SpliceProposal {
  const { id, state, sourceTubeId, evsNumber, cassetteNumber, positionCode } = proposal;
  // A proposal in a state other than OPEN gets an empty conflict list without the check being run.
  return {
    id,
    state,
    sourceLabel: nameTubeWithCable(project, found(project.tubes.get(sourceTubeId))),
    evsNumber,
    cassetteNumber,
    positionCode,
    conflicts: state === 'OPEN' ? checkProposal(project, proposal) : [],
  };
}
