import type { MuffePlanCable, MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';

/** What the drafts of closures and those of POPs have alike. */
export interface DraftPlan extends Pick<MuffeSplicePlan, 'id' | 'version'> {
  readonly cables: readonly DraftCable[];
}

/** Only a closure's plan tells on which side a cable is. */
export type DraftCable = Omit<MuffePlanCable, 'role'> & Partial<Pick<MuffePlanCable, 'role'>>;
