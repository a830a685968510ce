import type { PopSplicePlan } from '../../core/contracts/splicePlans.ts';

interface Props {
  readonly projectId: string;
  readonly popId: string;
  readonly plan: PopSplicePlan;
}

/** The cables of a POP's draft, their reserve, and the form that includes another one. */
export function PopPlanCables(_props: Props) {
  return null;
}
