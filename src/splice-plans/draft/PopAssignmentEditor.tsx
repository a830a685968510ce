import type { PopSplicePlan } from '../../core/contracts/splicePlans.ts';

interface Props {
  readonly projectId: string;
  readonly popId: string;
  readonly plan: PopSplicePlan;
}

/** Adds one splice onto a position of an EVS to a draft. */
export function PopAssignmentEditor(_props: Props) {
  return null;
}
