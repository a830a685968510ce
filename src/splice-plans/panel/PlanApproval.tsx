import { useIsMutating, useMutation } from '@tanstack/react-query';
import { BadgeCheck, ListChecks } from 'lucide-react';
import { type Dispatch, type SetStateAction, useEffect, useEffectEvent } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import type { PlanValidation } from '../../core/contracts/splicePlans.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { approvePlan } from '../approvePlan.ts';
import { fetchValidation } from '../fetchValidation.ts';
import type { PlanKindEntry } from '../planKinds.ts';
import { useScrollIntoView } from '../useScrollIntoView.ts';
import { type Approval, findObstacle, prepareApproval, showValidation } from './planApproval.ts';
import type { SplicePlan } from './planParts.ts';
import { ValidationReport } from './ValidationReport.tsx';

interface Props {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly plan: SplicePlan;
  readonly approval: Approval;
  readonly onChange: Dispatch<SetStateAction<Approval>>;
  readonly onApproved: () => void;
}

/** Asks the server what a draft still lacks, and approves the draft once nothing is missing. */
export function PlanApproval({ kind, plan, approval, onChange, onApproved }: Props) {
  const { t } = useTexts();
  const show = (validation?: PlanValidation) => onChange((current) => showValidation(current, validation));
  const write = useFibreWrite();
  const review = useMutation({
    mutationFn: async () => ({
      version: plan.version,
      validation: await fetchValidation(kind.planPath(plan.projectId, plan.id)),
    }),
  });
  // Both buttons wait for other changes of the draft, since these would make the server's answer outdated.
  const isBusy = useIsMutating() > 0;

  /** Validates the draft again if it has changed since the request. */
  const takeAnswer = useEffectEvent(({ version, validation }: NonNullable<typeof review.data>) => {
    if (version !== plan.version) return review.mutate();
    review.reset();
    show(validation);
  });
  const answer = isBusy ? undefined : review.data;
  useEffect(() => {
    if (answer) takeAnswer(answer);
  }, [answer]);

  const { validation } = approval;
  const panel = useScrollIntoView(validation);
  const obstacle = findObstacle(plan, approval);

  function validate() {
    write.reset();
    review.mutate();
  }

  function approve() {
    const body = prepareApproval(plan, approval);
    if (!body) return;
    write.mutate(approvePlan(kind, plan, body), {
      onStored: onApproved,
      // After a conflict, the validation token is no longer valid, so the draft must be validated again.
      onError: (error) => error instanceof ApiError && error.status === 409 && show(),
    });
  }

  return (
    <section ref={panel} className="panel">
      {validation && (
        <ValidationReport
          errorTexts={kind.errorTexts}
          validation={validation}
          approval={approval}
          onChange={onChange}
        />
      )}
      {write.isPending && <SavingNote />}
      <ErrorAlert error={write.error ?? review.error} />
      <div className="actions">
        <RunButton
          className={validation?.valid ? undefined : 'primary'}
          isRunning={isBusy}
          onClick={validate}
        >
          <ListChecks size={20} aria-hidden />
          {t('reziz.validate')}
        </RunButton>
        {validation && (
          <GatedButton
            className={validation.valid ? 'primary' : undefined}
            isRunning={isBusy}
            disabledReason={obstacle && t(obstacle)}
            onClick={approve}
          >
            <BadgeCheck size={20} aria-hidden />
            {t('reziz.approve')}
          </GatedButton>
        )}
      </div>
    </section>
  );
}
