import { useQuery } from '@tanstack/react-query';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { RecordLinks } from '../core/ui/RecordLinks.tsx';
import { objectRoute } from '../editing/objectRoute.ts';
import { chosenObjectQuery } from '../editing/pickers/chosenObjectQuery.ts';
import { useTexts } from '../translations/useTexts.ts';

interface LinkedPlan {
  readonly id: string;
  readonly revision: number;
  readonly popId?: string | null | undefined;
  readonly muffeId?: string | null | undefined;
}

interface Props<Plan> {
  readonly projectId: string;
  readonly plans: readonly Plan[];
  readonly describe?: (plan: Plan) => string;
}

/** Links to the splice plans of several objects, each named after its closure or POP. */
export function PlanLinks<Plan extends LinkedPlan>({ projectId, plans, describe }: Props<Plan>) {
  const { t } = useTexts();
  if (plans.length === 0) return null;
  return (
    <RecordLinks
      isPlain
      items={plans.map((plan) => ({
        id: plan.id,
        to: objectRoute(projectId, { ...plan, kind: 'SplicePlan' }),
        title: <PlanOwner projectId={projectId} plan={plan} />,
        description: [t('editing.planRevision', { revision: plan.revision }), describe?.(plan)]
          .filter(Boolean)
          .join(' · '),
      }))}
    />
  );
}

/** The name of the closure or POP that a plan is for. */
export function PlanOwner({ projectId, plan }: { readonly projectId: string; readonly plan: LinkedPlan }) {
  const { t } = useTexts();
  const kind = plan.popId ? 'Pop' : 'Muffe';
  const { data } = useQuery(chosenObjectQuery(projectId, kind, plan.popId ?? plan.muffeId ?? ''));
  return cleanLabel(data?.selected?.label, t(`editing.objects.${kind}`));
}
