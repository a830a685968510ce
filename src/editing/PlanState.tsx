import type { MuffeSplicePlan } from '../core/contracts/splicePlans.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly plan: Pick<MuffeSplicePlan, 'completed' | 'required' | 'topologyFresh' | 'planComplete'>;
  /** Whether to omit the counts, because the page shows them already. */
  readonly withoutCounts?: boolean;
}

/** The progress of a splice plan, and whether it still matches the network. */
export function PlanState({ plan, withoutCounts = false }: Props) {
  const { t } = useTexts();
  return (
    <div className="stack">
      {!withoutCounts && (
        <p>
          {t('stage322.execution')}: {plan.completed}/{plan.required}
        </p>
      )}
      {plan.topologyFresh ? (
        <p className="badge completed">{t('stage322.fresh')}</p>
      ) : (
        <p className="work-warning">{t('stage322.stale')}</p>
      )}
      <p>{t(plan.planComplete ? 'stage322.planComplete' : 'stage322.planIncomplete')}</p>
    </div>
  );
}
