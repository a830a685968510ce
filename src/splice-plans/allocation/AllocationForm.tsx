import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { type AllocationInput, AllocationPreview } from '../../core/contracts/planning.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { askForReason } from '../../editing/reason/isReason.ts';
import { ReasonField } from '../../editing/reason/ReasonField.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import {
  allocationQuery,
  type Choices,
  hasSplice,
  hasTubeTwice,
  listPairs,
  nameCableWithFibres,
  type StepProps,
} from './allocation.ts';
import { StepReview } from './StepReview.tsx';
import { usePreviewAndConfirm } from './usePreviewAndConfirm.ts';

/** Lets the user choose for each reserve of the closure which tube to the cabinet it will feed, if any. */
export function AllocationForm({ path, ids, view, cables, onDone }: StepProps) {
  const { t } = useTexts();
  const [{ choices, reason }, setInput, forgetSent] = useKeptInput(
    `reserve-allocation:${path}/${ids.targetConnectionId}`,
    () => ({ choices: {} as Choices, reason: '' }),
    (typed) => listPairs(view, typed.choices).length > 0 || typed.reason.trim() !== '',
  );
  const setChoices = (next: Choices) => setInput((typed) => ({ ...typed, choices: next }));
  const pairs = listPairs(view, choices);
  const isTwice = hasTubeTwice(pairs);
  const steps = usePreviewAndConfirm<AllocationInput, AllocationPreview>({
    path,
    query: allocationQuery(path, ids),
    name: '',
    contract: AllocationPreview,
    isDone: (now, { proposed }) => proposed.every((line) => hasSplice(now, line)),
    // Synchronously, since `onDone` leaves the page right afterwards, and unsaved input would make the app ask
    // first.
    forgetSent: () => flushSync(forgetSent),
    onDone,
  });
  const { preview, requestId } = steps;
  const content = useRef<HTMLFieldSetElement>(null);
  useReturningFocus(content, steps.isBusy);
  if (view.sourceCables.length === 0) {
    return (
      <>
        <EmptyState title={t('reserveAllocation.none')} />
        <ErrorAlert error={steps.error} />
      </>
    );
  }

  function change(step: () => void) {
    steps.drop();
    step();
  }
  function explainObstacle() {
    if (pairs.length === 0) return t('planning.chooseFirst');
    if (isTwice) return <span role="alert">{t('reserveAllocation.duplicate')}</span>;
    const missing = askForReason(reason);
    return missing && t(missing);
  }
  function askForPreview() {
    const { projectVersion, planVersion } = view;
    steps.ask({ ...ids, projectVersion, planVersion, requestId, reason, pairs });
  }

  return (
    <fieldset ref={content} className="allocation" inert={steps.isBusy} aria-busy={steps.isBusy}>
      {view.sourceCables.map((cable) => (
        <section key={cable.id} className="panel">
          <h2>{nameCableWithFibres(cable, cables)}</h2>
          <ul className="allocation-reserves">
            {cable.reserves.map(({ tubeId, number }) => (
              <li key={tubeId}>
                <span>
                  {nameTube(number, undefined, 'source')} <small>· {t('reserveAllocation.reserve')}</small>
                </span>
                <select
                  aria-label={`${nameMentionedCableBesideEnds({ id: cable.id, label: cable.designation }, cables)} ${nameTube(number, undefined, 'source')}`}
                  value={pairs.find(({ sourceTubeId }) => sourceTubeId === tubeId)?.targetTubeId ?? ''}
                  onChange={({ target }) => change(() => setChoices({ ...choices, [tubeId]: target.value }))}
                >
                  <option value="">{t('reserveAllocation.unselected')}</option>
                  {view.targetCable.tubes.map((tube) => (
                    <option key={tube.tubeId} value={tube.tubeId}>
                      {nameTube(tube.number, ids)}
                    </option>
                  ))}
                </select>
              </li>
            ))}
          </ul>
        </section>
      ))}
      <section className="panel">
        <ReasonField
          label={t('reserveAllocation.reason')}
          required
          value={reason}
          onChange={({ target }) => change(() => setInput({ choices, reason: target.value }))}
        />
        {!preview && (
          <div className="actions">
            <GatedButton className="primary" disabledReason={explainObstacle()} onClick={askForPreview}>
              {t('reserveAllocation.preview')}
            </GatedButton>
          </div>
        )}
        {preview && (
          <StepReview title={t('reserveAllocation.preview')} lines={preview.proposed} cables={cables}>
            <p>
              {t('reserveAllocation.revision', { number: preview.planRevision })} ·{' '}
              {t('reserveAllocation.remaining', { count: preview.remainingReserves })}
            </p>
            <div className="actions">
              <button type="button" onClick={steps.drop}>
                {t('edit')}
              </button>
              <button
                type="button"
                onClick={() => {
                  steps.beginAnew();
                  setChoices({});
                }}
              >
                {t('cancel')}
              </button>
              <button type="button" className="primary" onClick={steps.confirm}>
                {t('reserveAllocation.confirm')}
              </button>
            </div>
          </StepReview>
        )}
        {steps.isBusy && <SavingNote label={preview ? undefined : t('loading')} />}
        <ErrorAlert error={steps.error} />
        {steps.isDone && pairs.length === 0 && (
          <p role="status" className="done-note">
            {t('saved')}
          </p>
        )}
      </section>
    </fieldset>
  );
}
