import type { ReactNode } from 'react';
import type { MuffeSplicePlan, PopSplicePlan } from '../../core/contracts/splicePlans.ts';

export type SplicePlan = MuffeSplicePlan | PopSplicePlan;

/** The parts of a plan's details that differ between closures and POPs. */
export interface PlanParts<Plan> {
  /** The splices that the source documents suggest for a draft. */
  readonly proposals: (draft: Plan) => ReactNode;
  /** The tools that change a draft's content. */
  readonly draftTools: (draft: Plan) => ReactNode;
  readonly cables: (plan: Plan) => ReactNode;
  readonly assignments: (plan: Plan) => ReactNode;
}
