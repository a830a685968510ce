import { useState } from 'react';
import { apiPath, joinPaths } from '../../../core/api/apiPath.ts';
import { searchChange } from '../../../core/api/findWritten.ts';
import { serverWrite } from '../../../core/api/serverWrite.ts';
import type { VersionInput } from '../../../core/contracts/fields.ts';
import { readAnswer } from '../../../core/contracts/readAnswer.ts';
import {
  type ChangeApplyInput,
  type ChangeCancelInput,
  ChangePreview,
  type TechnicalChange,
} from '../../../core/contracts/technicalChanges.ts';
import { ConfirmDialog } from '../../../core/ui/ConfirmDialog.tsx';
import { ErrorAlert } from '../../../core/ui/ErrorAlert.tsx';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { useKeptInput } from '../../../editing/forms/useKeptInput.ts';
import { DecisionButton } from '../../../editing/reason/DecisionButton.tsx';
import { SharedReasonField } from '../../../editing/reason/SharedReasonField.tsx';
import { useAskedReason } from '../../../editing/reason/useAskedReason.ts';
import { canRepeat } from '../../../editing/writing/canRepeat.ts';
import { SavingNote } from '../../../editing/writing/SavingNote.tsx';
import { useServerWrite, type WriteCallbacks } from '../../../editing/writing/useServerWrite.ts';
import { technicalChangePath, technicalChangeQuery } from '../../../splice-plans/technicalChangeQueries.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { PlanComparison } from './PlanComparison.tsx';

interface Props {
  readonly projectId: string;
  readonly change: TechnicalChange;
}

/** Applies all drafts of a technical change together once they are complete, or cancels the change. */
export function ChangeDecision({ projectId, change }: Props) {
  const { t } = useTexts();
  const { id, version } = change;
  const path = technicalChangePath(projectId, id);
  const ofChange = { versionOf: path };
  const [previewed, setPreviewed] = useState<ChangePreview>();
  const [isCarrying, setIsCarrying] = useState(false);
  const [typedReason, typeReason, forgetSent] = useKeptInput(
    `technicalChange/${id}`,
    () => '',
    (typed) => typed.trim() !== '',
  );
  const [isAsking, setIsAsking] = useState(false);
  const review = useServerWrite('preview');
  const decide = useServerWrite('correction');

  const isBusy = review.isPending || decide.isPending;
  const reason = useAskedReason(typedReason, typeReason);
  const canCarry = previewed?.plans.some(({ comparison }) => comparison.unchangedCompleted > 0);
  const forget = () => setPreviewed(undefined);

  function preview() {
    decide.reset();
    const previewPath = joinPaths(path, apiPath`/preview`);
    review.mutate(serverWrite<VersionInput>('POST', previewPath, { version }, 'repeatable', ofChange), {
      onSuccess: (answer) => setPreviewed(readAnswer(ChangePreview, answer)),
      onError: forget,
    });
  }

  const leadsTo = (state: TechnicalChange['state']) =>
    searchChange(technicalChangeQuery(projectId, id), (current) => current.state === state);
  const then: WriteCallbacks = {
    onStored: forgetSent,
    onSuccess: forget,
    // Keeps the preview after a temporary failure, so that the user can send the same request again.
    onError: (error) => canRepeat(error) || forget(),
  };

  function apply({ token }: ChangePreview) {
    const carried = isCarrying
      ? { carryUnchanged: true, carryReason: reason.text }
      : { carryUnchanged: false };
    const body = { version, token, confirmed: true, ...carried } as const;
    const applyPath = joinPaths(path, apiPath`/apply`);
    decide.mutate(serverWrite<ChangeApplyInput>('POST', applyPath, body, leadsTo('APPLIED'), ofChange), then);
  }

  function cancel() {
    const body = { version, confirmed: true, reason: reason.text } as const;
    const cancelPath = joinPaths(path, apiPath`/cancel`);
    decide.mutate(serverWrite<ChangeCancelInput>('POST', cancelPath, body, leadsTo('CANCELLED'), ofChange), {
      ...then,
      onSettled: () => setIsAsking(false),
    });
  }

  return (
    <>
      <p className="soft">{t('stage322.prepareAllPlans')}</p>
      <div className="actions">
        <RunButton className={previewed ? undefined : 'primary'} isRunning={isBusy} onClick={preview}>
          {t('editing.review')}
        </RunButton>
      </div>
      {previewed && (
        <>
          <p role="status" className={previewed.valid ? 'done-note' : 'work-warning'}>
            {t(previewed.valid ? 'stage322.changeReady' : 'stage322.changeBlocked')}
          </p>
          {previewed.plans.map((result) => (
            <PlanComparison
              key={result.planId}
              projectId={projectId}
              plan={change.plans.find((plan) => plan.id === result.planId)}
              result={result}
            />
          ))}
          <label>
            <input
              type="checkbox"
              checked={isCarrying}
              onChange={({ target }) => setIsCarrying(target.checked)}
            />
            {t('stage322.carry')}
          </label>
          {canCarry && <p className="work-warning">{t('stage322.carryWarning')}</p>}
        </>
      )}
      <SharedReasonField reason={reason} label={t('editing.reason')} />
      {isBusy && !isAsking && <SavingNote label={review.isPending ? t('loading') : undefined} />}
      <ErrorAlert error={decide.error ?? review.error} />
      <div className="actions">
        {previewed && (
          <RunButton
            className="primary"
            disabled={!previewed.valid || (isCarrying && reason.isMissing)}
            isRunning={isBusy}
            aria-describedby={isCarrying && reason.isMissing ? reason.askedBy : undefined}
            onClick={() => apply(previewed)}
          >
            {t('stage322.applyTogether')}
          </RunButton>
        )}
        <DecisionButton reason={reason} disabled={isBusy} onClick={() => setIsAsking(true)}>
          {t('stage322.cancelChange')}
        </DecisionButton>
      </div>
      {isAsking && (
        <ConfirmDialog
          title={t('stage322.cancelChange')}
          busy={decide.isPending}
          onConfirm={cancel}
          onCancel={() => setIsAsking(false)}
        >
          <p>{t('stage322.confirmCancel')}</p>
          {decide.isPending && <SavingNote />}
        </ConfirmDialog>
      )}
    </>
  );
}
