import { apiPath } from '../core/api/apiPath.ts';
import type { RezizTopic } from '../core/api/queryKeys.ts';
import type { TextKey } from '../translations/translate.ts';

export type PlanKind = 'Muffe' | 'Pop';

/** What the plans of closures and those of POPs have each in their own way. */
export const planKinds = {
  Muffe: {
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
  },
  Pop: {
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
  },
} as const satisfies Record<PlanKind, PlanKindEntry>;

interface PlanKindEntry {
  readonly planPath: (projectId: string, planId: string) => ReturnType<typeof apiPath>;
  readonly revisionsPath: (projectId: string, ownerId: string) => ReturnType<typeof apiPath>;
  readonly topics: Readonly<
    Record<'revisions' | 'plan' | 'assignments' | 'freeTubes' | 'reserveTubes', RezizTopic>
  >;
  readonly heading: TextKey;
  readonly noPlan: TextKey;
  readonly tube: TextKey;
  /** Above the tubes of a cable, where they are put in reserve. */
  readonly reserve: TextKey;
}
