import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { type ReleaseInput, ReleasePreview } from '../../core/contracts/planning.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { askForReason } from '../../editing/reason/isReason.ts';
import { ReasonField } from '../../editing/reason/ReasonField.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { allocationQuery, hasSplice, type StepProps } from './allocation.ts';
import { StepReview } from './StepReview.tsx';
import { usePreviewAndConfirm } from './usePreviewAndConfirm.ts';

/** Turns a planned splice that nobody has started back into a reserve. */
export function ReleaseForm({ path, ids, view, cables, onDone }: StepProps) {
  const { t } = useTexts();
  const [{ chosenId, reason }, setInput, forgetSent] = useKeptInput(
    `reserve-release:${path}/${ids.targetConnectionId}`,
    () => ({ chosenId: '', reason: '' }),
    (typed) => typed.reason.trim() !== '',
  );
  const steps = usePreviewAndConfirm<ReleaseInput, ReleasePreview>({
    path,
    query: allocationQuery(path, ids),
    name: 'release-',
    contract: ReleasePreview,
    isDone: (now, splice) => !hasSplice(now, splice),
    forgetSent: () => flushSync(forgetSent),
    onDone,
  });
  const { preview, requestId } = steps;
  const content = useRef<HTMLFieldSetElement>(null);
  useReturningFocus(content, steps.isBusy);
  const offered = view.currentAssignments.filter(({ started, completed }) => !started && !completed);
  const assignmentId = offered.find((splice) => splice.assignmentId === chosenId)?.assignmentId ?? '';

  const obstacle = assignmentId === '' ? 'planning.chooseFirst' : askForReason(reason);

  function askForPreview() {
    const { projectVersion, planVersion } = view;
    steps.ask({ ...ids, projectVersion, planVersion, requestId, reason, assignmentId });
  }

  return (
    <fieldset ref={content} className="allocation" inert={steps.isBusy} aria-busy={steps.isBusy}>
      <section className="panel" aria-label={t('reserveAllocation.releaseTitle')}>
        <h2>{t('reserveAllocation.releaseTitle')}</h2>
        <p className="soft">{t('reserveAllocation.releaseHint')}</p>
        <label>
          {t('reserveAllocation.releaseAssignment')}
          <select
            value={assignmentId}
            onChange={({ target }) => {
              steps.beginAnew();
              setInput({ chosenId: target.value, reason });
            }}
          >
            <option value="">{t('reserveAllocation.unselected')}</option>
            {view.currentAssignments.map((splice) => (
              <option
                key={splice.assignmentId}
                value={splice.assignmentId}
                disabled={!offered.includes(splice)}
              >
                {nameMentionedCableBesideEnds({ label: splice.sourceCable }, cables)} ·{' '}
                {nameTube(splice.hkBd, undefined, 'source')} → {nameTube(splice.bd, ids)}
                {!offered.includes(splice) && ` · ${t('reserveAllocation.releaseBlocked')}`}
              </option>
            ))}
          </select>
        </label>
        <ReasonField
          label={t('reserveAllocation.reason')}
          required
          value={reason}
          onChange={({ target }) => {
            steps.drop();
            setInput({ chosenId, reason: target.value });
          }}
        />
        {!preview && (
          <div className="actions">
            <GatedButton disabledReason={obstacle && t(obstacle)} onClick={askForPreview}>
              {t('reserveAllocation.releasePreview')}
            </GatedButton>
          </div>
        )}
        {preview && (
          <StepReview title={t('reserveAllocation.releasePreview')} lines={[preview]} cables={cables}>
            <p>{t('reserveAllocation.releaseResult')}</p>
            <div className="actions">
              <button type="button" onClick={steps.drop}>
                {t('cancel')}
              </button>
              <button type="button" className="primary" onClick={steps.confirm}>
                {t('reserveAllocation.releaseConfirm')}
              </button>
            </div>
          </StepReview>
        )}
        {steps.isBusy && <SavingNote label={preview ? undefined : t('loading')} />}
        <ErrorAlert error={steps.error} />
        {steps.isDone && assignmentId === '' && (
          <p role="status" className="done-note">
            {t('saved')}
          </p>
        )}
      </section>
    </fieldset>
  );
}
