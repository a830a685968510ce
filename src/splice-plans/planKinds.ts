import type { z } from 'zod';
import { type ApiPath, apiPath } from '../core/api/apiPath.ts';
import { queryKeys, type RezizTopic } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import { MuffeSplicePlan, PopSplicePlan } from '../core/contracts/splicePlans.ts';
import type { TextKey } from '../translations/translate.ts';

export type PlanKind = 'Muffe' | 'Pop';

/** The differences between the plans of closures and those of POPs. */
export const planKinds = {
  Muffe: {
    contract: MuffeSplicePlan,
    planPath: (projectId: string, planId: string) => apiPath`/projects/${projectId}/splice-plans/${planId}`,
    revisionsPath: (projectId: string, ownerId: string) =>
      apiPath`/projects/${projectId}/muffen/${ownerId}/splice-plans`,
    topics: {
      revisions: 'plans',
      plan: 'plan',
      assignments: 'tasks',
      freeTubes: 'freeTubes',
      reserveTubes: 'reserveTubes',
    },
    heading: 'reziz.splicePlan',
    noPlan: 'reziz.noPlan',
    tube: 'reziz.tube',
    reserve: 'reziz.reserveTubes',
    hint: undefined,
    showsNote: true,
    errorTexts: ['reziz.validationErrors'],
  },
  Pop: {
    contract: PopSplicePlan,
    planPath: (projectId: string, planId: string) =>
      apiPath`/projects/${projectId}/pop-splice-plans/${planId}`,
    revisionsPath: (projectId: string, ownerId: string) =>
      apiPath`/projects/${projectId}/pops/${ownerId}/splice-plans`,
    topics: {
      revisions: 'popPlans',
      plan: 'popPlan',
      assignments: 'popTasks',
      freeTubes: 'popTubes',
      reserveTubes: 'popReserveTubes',
    },
    heading: 'pop.plan',
    noPlan: 'pop.noApprovedPlan',
    tube: 'pop.hkTube',
    reserve: 'pop.localReserve',
    hint: 'pop.manualAssignmentHint',
    showsNote: false,
    errorTexts: ['pop.validationErrors', 'reziz.validationErrors'],
  },
} as const satisfies {
  readonly Muffe: PlanKindEntry<MuffeSplicePlan>;
  readonly Pop: PlanKindEntry<PopSplicePlan>;
};

export interface PlanKindEntry<Plan> {
  readonly contract: z.ZodType<Plan>;
  readonly planPath: (projectId: string, planId: string) => ApiPath;
  readonly revisionsPath: (projectId: string, ownerId: string) => ApiPath;
  readonly topics: Readonly<
    Record<'revisions' | 'plan' | 'assignments' | 'freeTubes' | 'reserveTubes', RezizTopic>
  >;
  readonly heading: TextKey;
  readonly noPlan: TextKey;
  readonly tube: TextKey;
  /** Title of the section in which a cable's tubes are reserved. */
  readonly reserve: TextKey;
  /** Hint below every revision. */
  readonly hint: TextKey | undefined;
  /** Whether the plan's note is also shown outside the form in which it is edited. */
  readonly showsNote: boolean;
  /** Groups of texts that contain the validation errors. The first group that has a text for the error is used. */
  readonly errorTexts: readonly string[];
}

export function planQuery<Plan>(kind: PlanKindEntry<Plan>, projectId: string, planId: string) {
  return readQuery(
    queryKeys.reziz(kind.topics.plan, planId),
    kind.planPath(projectId, planId),
    kind.contract,
  );
}

/** Returns the plan's path. Writes to parts of the plan pass it as `versionOf`. */
export function planPathOf({ kind, projectId, planId }: PlanPlace): ApiPath {
  return planKinds[kind].planPath(projectId, planId);
}

/** `planQuery` for a plan of either kind. */
export function planQueryOf({ kind, projectId, planId }: PlanPlace) {
  const entry: PlanKindEntry<MuffeSplicePlan | PopSplicePlan> = planKinds[kind];
  return planQuery(entry, projectId, planId);
}

export interface PlanPlace {
  readonly kind: PlanKind;
  readonly projectId: string;
  readonly planId: string;
}
