import type { MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
}

/** Adds one splice of two tubes to a draft. */
export function MappingForm(_props: Props) {
  return null;
}
