import type { SpliceProposal } from '../../src/core/contracts/editing.ts';
import { checkProposal } from '../plans/checkProposal.ts';
import { found } from '../Refusal.ts';
import type { EvsProposalRecord } from '../records/corrections.ts';
import type { ProjectRecord } from '../records/project.ts';
import { nameTubeWithCable } from './listObjects.ts';

/** Only an open one can still be in conflict with its plan. */
export function proposalView(project: ProjectRecord, proposal: EvsProposalRecord): SpliceProposal {
  const { id, state, sourceTubeId, evsNumber, cassetteNumber, positionCode } = proposal;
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
