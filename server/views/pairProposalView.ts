import type { PairProposal } from '../../src/core/contracts/planning.ts';
import { checkPair } from '../plans/checkPair.ts';
import { found } from '../Refusal.ts';
import type { PairProposalRecord } from '../records/corrections.ts';
import type { ProjectRecord } from '../records/project.ts';
import { nameTubeWithCable } from './listObjects.ts';

/** Only open proposals can conflict with their plan. */
export function pairProposalView(project: ProjectRecord, proposal: PairProposalRecord): PairProposal {
  const { id, version, state, sourceTubeId, targetTubeId } = proposal;
  const labelOf = (tubeId: string) => nameTubeWithCable(project, found(project.tubes.get(tubeId)));
  return {
    id,
    version,
    proposalKind: 'PAIR',
    sourceLabel: labelOf(sourceTubeId),
    targetLabel: labelOf(targetTubeId),
    state,
    conflicts: state === 'OPEN' ? checkPair(project, proposal) : [],
  };
}
