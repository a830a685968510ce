import { Check, Play } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Link } from 'react-router';
import type { SpliceOperationType } from '../../../core/contracts/operations.ts';
import { FactList } from '../../../core/ui/FactList.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import type { PopSpliceRow } from './buildPopSpliceRows.ts';
import { nameSourceCable } from './nameSourceCable.ts';
import { PopStateBadge } from './PopProgress.tsx';
import type { PopSpliceWizardProps } from './PopSpliceWizard.tsx';

interface Props
  extends Pick<PopSpliceWizardProps, 'projectId' | 'cables' | 'busy' | 'onExecute' | 'renderEvidence'> {
  readonly row: PopSpliceRow;
  readonly isSaving: boolean;
  readonly onSaving: (isSaving: boolean) => void;
}

/** One splice: what goes where, and the two steps that the crew records. */
export function PopSpliceStep(props: Props) {
  const { projectId, cables, busy, onExecute, renderEvidence, row, isSaving, onSaving } = props;
  const { t, tFirst } = useTexts();
  const [isConfirming, setIsConfirming] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const { raw, evs, cassette, position, state, reason, canStart, canComplete } = row;
  const standing = useRef<HTMLParagraphElement>(null);
  const opener = useRef<HTMLButtonElement>(null);
  const isHeld = busy || isSaving;
  const source = `${nameSourceCable(raw, cables)} · HK-Bd ${raw.sourceTube ?? ''}`;
  const place = `EVS ${evs ?? ''} · ${t('fieldPlan.cassette')} ${cassette ?? ''} · ${position ?? ''}`;
  const [from, to] = position === 'B' ? [13, 24] : [1, 12];

  async function execute(operationType: SpliceOperationType) {
    const isAllowed = operationType === 'SPLICE_START' ? canStart : canComplete;
    if (isHeld || !isAllowed) return;
    onSaving(true);
    setHasFailed(false);
    const isStored = await onExecute(operationType, raw).catch(() => false);
    onSaving(false);
    setHasFailed(!isStored);
    if (!isStored || !isConfirming) return;
    setIsConfirming(false);
    standing.current?.focus();
  }

  function cancel() {
    setIsConfirming(false);
    opener.current?.focus();
  }

  return (
    <div className="step">
      <p ref={standing} className="heading" role="status" tabIndex={-1}>
        {place} <PopStateBadge state={state} />
      </p>
      <FactList
        facts={[
          [t('popVisual.source'), source],
          [t('popVisual.target'), `${place}\n${t('pop.rezizRange', { from, to })}`],
        ]}
      />
      {reason && (
        <p className="work-warning">{tFirst([`errors.${reason}`]) ?? t('popVisual.checkRequired')}</p>
      )}
      {state === 'conflict' && (
        <Link className="button" to={`/offline?project=${projectId}&screen=conflicts`}>
          {t('popVisual.syncDetails')}
        </Link>
      )}
      <div className="pop-actions">
        <button type="button" disabled={isHeld || !canStart} onClick={() => void execute('SPLICE_START')}>
          <Play size={24} aria-hidden />
          {t('planning.start')}
        </button>
        <button
          ref={opener}
          type="button"
          className={isConfirming ? undefined : 'primary'}
          aria-expanded={isConfirming}
          disabled={isHeld || !canComplete}
          onClick={() => setIsConfirming(true)}
        >
          <Check size={24} aria-hidden />
          {t('offlineField.weldComplete')}
        </button>
      </div>
      {isConfirming && (
        <Confirmation
          what={`${source} → EVS ${[evs, cassette, position].join(' / ')}`}
          isSaving={isSaving}
          canComplete={!busy && canComplete}
          onCancel={cancel}
          onConfirm={() => void execute('SPLICE_COMPLETE')}
        />
      )}
      {hasFailed && <p role="alert">{t('popVisual.saveFailed')}</p>}
      {renderEvidence(raw)}
    </div>
  );
}

interface ConfirmationProps {
  readonly what: string;
  readonly isSaving: boolean;
  readonly canComplete: boolean;
  readonly onCancel: () => void;
  readonly onConfirm: () => void;
}

/** Apart from the button that asked for it, so that a second tap in a glove doesn't agree to it. */
function Confirmation({ what, isSaving, canComplete, onCancel, onConfirm }: ConfirmationProps) {
  const { t } = useTexts();
  const group = useRef<HTMLFieldSetElement>(null);
  useEffect(() => group.current?.focus(), []);
  return (
    <fieldset ref={group} className="confirmation" tabIndex={-1}>
      <legend>{t('popVisual.confirm')}</legend>
      <p>{what}</p>
      <div className="pop-actions">
        <button type="button" disabled={isSaving} onClick={onCancel}>
          {t('cancel')}
        </button>
        <button type="button" className="primary" disabled={isSaving || !canComplete} onClick={onConfirm}>
          {t('offlineField.weldComplete')}
        </button>
      </div>
    </fieldset>
  );
}
