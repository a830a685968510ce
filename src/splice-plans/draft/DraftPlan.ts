import type { MuffePlanCable, MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';

/** The fields that the drafts of closures and POPs share. */
export interface DraftPlan extends Pick<MuffeSplicePlan, 'id' | 'version'> {
  readonly cables: readonly DraftCable[];
}

/** A cable of a draft. Only plans of closures have a `role`: whether the cable is incoming or outgoing. */
export type DraftCable = Omit<MuffePlanCable, 'role'> & Partial<Pick<MuffePlanCable, 'role'>>;
