import { PlanState } from '../../editing/PlanState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { PlanKindEntry } from '../planKinds.ts';
import type { SplicePlan } from './planParts.ts';

interface Props {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly plan: SplicePlan;
  /** The note then stands in its field. */
  readonly isEdited: boolean;
}

/** How a revision stands, before anything that one could do with it. */
export function PlanSummary({ kind, plan, isEdited }: Props) {
  const { t } = useTexts();
  const { status, revision, active, required, completed, note } = plan;
  return (
    <section className="panel plan-summary">
      <div className="heading">
        <div className="v-progress">
          <h3>
            {t('reziz.splicingProgress')} · {completed} / {required}
          </h3>
          <progress value={completed} max={Math.max(1, required)} aria-label={t('reziz.splicingProgress')} />
        </div>
        <span className={`badge ${active ? 'completed' : ''}`}>
          {t(`reziz.planStatuses.${status}`)} · {t('reziz.revision')} {revision}
        </span>
      </div>
      <PlanState plan={plan} withoutCounts />
      {active && required === 0 && <p className="soft">{t('pop.reserveOnlyHint')}</p>}
      {kind.hint && <p className="soft">{t(kind.hint)}</p>}
      {kind.showsNote && !isEdited && note && <p className="written">{note}</p>}
    </section>
  );
}
