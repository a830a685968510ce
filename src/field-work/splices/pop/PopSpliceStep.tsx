import { Check, Play } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Link } from 'react-router';
import type { SpliceOperationType } from '../../../core/contracts/operations.ts';
import { nameSplicedCable } from '../../../core/display/nameSplicedCable.ts';
import { nameSplicedTube } from '../../../core/display/nameSplicedTube.ts';
import { replaceTubeWord } from '../../../core/display/nameTube.ts';
import { FactList } from '../../../core/ui/FactList.tsx';
import { Modal } from '../../../core/ui/Modal.tsx';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { useOfflineData } from '../../../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../../../offline/packages/findStoredPackage.ts';
import { queuedOperationPath } from '../../../offline/queue/queuedOperationPath.ts';
import { describeSpliceBlock } from '../../../offline/work/describeSpliceBlock.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { TakeBackLink } from '../../object/TakeBackLink.tsx';
import { useTakeBack } from '../../object/useTakeBack.ts';
import type { PopSpliceRow, PopSpliceState } from './buildPopSpliceRows.ts';
import { PopStateBadge } from './PopProgress.tsx';
import type { PopSpliceWizardProps } from './PopSpliceWizard.tsx';

interface Props
  extends Pick<
    PopSpliceWizardProps,
    'projectId' | 'task' | 'cables' | 'busy' | 'onExecute' | 'renderEvidence'
  > {
  readonly row: PopSpliceRow;
  /** Whether the crew is being asked if the splice is done. */
  readonly isConfirming: boolean;
  readonly onConfirming: (isConfirming: boolean) => void;
  readonly isSaving: boolean;
  readonly onSaving: (isSaving: boolean) => void;
}

/** One splice: its source and target, and buttons for the two steps that the crew records. */
export function PopSpliceStep(props: Props) {
  const { projectId, task, cables, busy, onExecute, renderEvidence, row } = props;
  const { isConfirming, onConfirming, isSaving, onSaving } = props;
  const { t } = useTexts();
  const stored = findStoredPackage(useOfflineData(), projectId);
  const [hasFailed, setHasFailed] = useState(false);
  const { raw, evs, cassette, position, state, reason, canStart, canComplete } = row;
  const isHeld = busy || isSaving;
  const findWayBack = useTakeBack(projectId, task);
  const wayBack =
    row.confirmed || row.waitingOperationId ? findWayBack(row.id, row.waitingOperationId) : undefined;
  const conflictPath = row.refusedOperationId
    ? queuedOperationPath('conflicts', projectId, row.refusedOperationId)
    : `/offline?screen=conflicts&project=${projectId}`;
  const standing = useFocusAfterPress<HTMLParagraphElement>(state);
  const source = (
    <>
      {nameSplicedCable(raw, 'source', cables)} ·{' '}
      <span className="tube-name">{nameSplicedTube(raw, 'source', cables)}</span>
    </>
  );
  const cable = cables.find(({ id }) => id === raw.sourceCableId);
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
    if (isStored) onConfirming(false);
  }

  const hindrance = reason && (describeSpliceBlock(reason, stored, raw.id) ?? t('popVisual.checkRequired'));
  const failure = hasFailed && <p role="alert">{t('popVisual.saveFailed')}</p>;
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
      {hindrance && <p className="work-warning">{hindrance}</p>}
      {state === 'conflict' && (
        <Link className="button" to={conflictPath}>
          {t('popVisual.syncDetails')}
        </Link>
      )}
      <div className="pop-actions">
        <button type="button" disabled={isHeld || !canStart} onClick={() => void execute('SPLICE_START')}>
          <Play size={24} aria-hidden />
          {t('planning.start')}
        </button>
        <button
          type="button"
          className="primary"
          disabled={isHeld || !canComplete}
          onClick={() => onConfirming(true)}
        >
          <Check size={24} aria-hidden />
          {t('offlineField.weldComplete')}
        </button>
      </div>
      {wayBack && <TakeBackLink to={wayBack} />}
      {state === 'started' && <p className="soft">{t('offlineField.startStays')}</p>}
      {!isConfirming && failure}
      {isConfirming && (
        <Modal
          title={replaceTubeWord(t('popVisual.confirm'), cable)}
          busy={isSaving}
          onClose={() => onConfirming(false)}
          actions={
            <>
              <button type="button" disabled={isSaving} onClick={() => onConfirming(false)}>
                {t('cancel')}
              </button>
              <RunButton
                className="primary"
                isRunning={isSaving}
                disabled={busy || !canComplete}
                onClick={() => void execute('SPLICE_COMPLETE')}
              >
                {t('offlineField.weldComplete')}
              </RunButton>
            </>
          }
        >
          <p>
            {source} → EVS {[evs, cassette, position].join(' / ')}
          </p>
          {hindrance && <p role="alert">{hindrance}</p>}
          {failure}
        </Modal>
      )}
      {renderEvidence(raw)}
    </div>
  );
}

/**
 * Moves the focus to the new state if the clicked button has become disabled, so that keyboard users can continue
 * from there.
 */
function useFocusAfterPress<Element extends HTMLElement>(state: PopSpliceState) {
  const target = useRef<Element>(null);
  const lastState = useRef(state);
  useEffect(() => {
    if (lastState.current === state) return;
    lastState.current = state;
    const focused = document.activeElement;
    if (focused === document.body || focused?.matches(':disabled')) target.current?.focus();
  }, [state]);
  return target;
}
