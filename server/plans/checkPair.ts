import { found } from '../Refusal.ts';
import type { PairProposalRecord } from '../records/corrections.ts';
import type { ProjectRecord } from '../records/project.ts';
import { findSpliceFault } from './checkSplice.ts';
import { listTaken } from './listTaken.ts';

/** Returns the code of the reason why a suggested pair can't become a splice of its plan, or an empty list. */
export function checkPair(project: ProjectRecord, proposal: PairProposalRecord): string[] {
  const plan = found(project.plans.get(proposal.planId));
  const fault = findSpliceFault(project, plan, new Set(listTaken(plan)), proposal);
  return fault === undefined ? [] : [fault];
}
