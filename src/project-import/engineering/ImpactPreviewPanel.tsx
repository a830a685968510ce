import { useLayoutEffect } from 'react';
import { ignoreSecondTap } from '../../core/ui/ignoreSecondTap.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import './engineering.css';
import type { ActionImpact } from '../../core/contracts/engineeringReview.ts';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly impact: ActionImpact;
  readonly confirmOverwrite: boolean;
  readonly onConfirmOverwriteChange: (isConfirmed: boolean) => void;
  readonly onApply: () => void;
  readonly onCancel: () => void;
  readonly busy: boolean;
  /** Whether the action can be sent now. If not, the user can still cancel it. */
  readonly canApply: boolean;
  /** Whether to show only the first details and no counters. */
  readonly isBrief?: boolean;
}

const MOST_BRIEF_DETAILS = 8;

/** Shows what an action changes, so that the user can confirm it before it is saved. */
export function ImpactPreviewPanel(props: Props) {
  useLayoutEffect(ignoreSecondTap, []);
  const {
    impact,
    confirmOverwrite,
    onConfirmOverwriteChange,
    onApply,
    onCancel,
    busy,
    canApply,
    isBrief = false,
  } = props;
  const { t } = useTexts();
  const { summary, details, valid, validationErrors, touchesConfirmedAssignments } = impact;
  const counts = [
    [t('projectImport.engineering.impact.cables'), impact.affectedCables],
    [t('projectImport.engineering.impact.evs'), impact.affectedEvsAssignments],
    [t('projectImport.engineering.impact.popSplices'), impact.affectedPopSplices],
    [t('projectImport.engineering.impact.muffeSplices'), impact.affectedMuffeSplices],
    [t('projectImport.engineering.impact.reserves'), impact.affectedReserves],
    [t('projectImport.engineering.impact.resolvedBlockers'), impact.resolvedBlockers],
  ] as const;
  const shown = isBrief ? details.slice(0, MOST_BRIEF_DETAILS) : details;
  const isOpen = canApply && valid && (!touchesConfirmedAssignments || confirmOverwrite);
  return (
    <section className="import-impact">
      <h4 ref={useFocusOnMount<HTMLHeadingElement>()} tabIndex={-1}>
        {t('projectImport.engineering.impact.heading')}
      </h4>
      <p>{summary}</p>
      {!valid && <p role="alert">{validationErrors.join(' · ')}</p>}
      {!isBrief && (
        <dl className="import-impact-counts">
          {counts.map(([label, count]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{count}</dd>
            </div>
          ))}
        </dl>
      )}
      {shown.length > 0 && (
        <ul>
          {shown.map((detail, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two details can have the same text
            <li key={at}>{detail}</li>
          ))}
        </ul>
      )}
      <div className="import-impact-end">
        {touchesConfirmedAssignments && (
          <label className="check">
            <input
              type="checkbox"
              checked={confirmOverwrite}
              onChange={({ target }) => onConfirmOverwriteChange(target.checked)}
            />
            {t('projectImport.engineering.impact.confirmOverwrite')}
          </label>
        )}
        <div className="actions">
          <RunButton className="primary" disabled={!isOpen} onClick={onApply}>
            {t('projectImport.engineering.actions.confirmAndSave')}
          </RunButton>
          <RunButton disabled={busy} onClick={onCancel}>
            {t('projectImport.engineering.actions.cancel')}
          </RunButton>
        </div>
      </div>
    </section>
  );
}
