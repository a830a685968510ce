import type { MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
}

/** The cables of a draft with their roles, their reserve, and the form that includes another one. */
export function MuffePlanCables(_props: Props) {
  return null;
}
