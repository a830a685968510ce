import { useRef } from 'react';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { PlanState } from '../../editing/PlanState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { SplicePlan } from './planParts.ts';

interface Props {
  readonly showsNote: boolean;
  readonly plan: SplicePlan;
  /** Whether the draft can be edited. Its note is then shown in the form instead. */
  readonly isEdited: boolean;
}

/** Shows the progress and state of a revision, above everything that can be done with it. */
export function PlanSummary({ showsNote, plan, isEdited }: Props) {
  const { t } = useTexts();
  const { status, revision, active, required, completed, note } = plan;
  const heading = useRef<HTMLHeadingElement>(null);
  // Approving a draft removes the clicked button, which had the focus.
  useFocusWhenLost(heading, status, { preventScroll: false });
  return (
    <section className="panel plan-summary">
      <div className="heading">
        <div className="v-progress">
          <h3 ref={heading} tabIndex={-1}>
            {t('reziz.splicingProgress')} · {`${completed}\u00a0/\u00a0${required}`}
          </h3>
          <progress value={completed} max={Math.max(1, required)} aria-label={t('reziz.splicingProgress')} />
        </div>
        <span className={`badge ${active ? 'completed' : ''}`}>
          {t(`reziz.planStatuses.${status}`)} · {t('reziz.revision')} {revision}
        </span>
      </div>
      <PlanState plan={plan} withoutCounts />
      {active && required === 0 && <p className="soft">{t('pop.reserveOnlyHint')}</p>}
      {showsNote && !isEdited && note && <p className="written">{note}</p>}
    </section>
  );
}
