import type { ReactNode } from 'react';
import type { MuffeSplicePlan, PopSplicePlan } from '../../core/contracts/splicePlans.ts';

export type SplicePlan = MuffeSplicePlan | PopSplicePlan;

/** What a plan shows in its own way, at closures and at POPs. */
export interface PlanParts<Plan> {
  /** What the source documents suggest for a draft. */
  readonly proposals: (draft: Plan) => ReactNode;
  /** What changes the content of a draft. */
  readonly draftTools: (draft: Plan) => ReactNode;
  readonly cables: (plan: Plan) => ReactNode;
  readonly assignments: (plan: Plan) => ReactNode;
}
