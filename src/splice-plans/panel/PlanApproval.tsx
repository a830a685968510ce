import { useIsMutating, useMutation } from '@tanstack/react-query';
import { BadgeCheck, ListChecks } from 'lucide-react';
import type { Dispatch, SetStateAction } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type PlanApprovalInput, PlanValidation } from '../../core/contracts/splicePlans.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { SavingNote } from '../../editing/SavingNote.tsx';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { approvePlan } from '../approvePlan.ts';
import { DraftLight } from '../light/DraftLight.tsx';
import type { PlanKindEntry } from '../planKinds.ts';
import { type Approval, prepareApproval, showValidation } from './planApproval.ts';
import type { SplicePlan } from './planParts.ts';
import { ValidationReport } from './ValidationReport.tsx';

interface Props {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly plan: SplicePlan;
  readonly approval: Approval;
  readonly onChange: Dispatch<SetStateAction<Approval>>;
  readonly onApproved: () => void;
}

/** Lets the server say what a draft still lacks, and puts it in force once that is nothing. */
export function PlanApproval({ kind, plan, approval, onChange, onApproved }: Props) {
  const { t } = useTexts();
  const show = (validation?: PlanValidation) => onChange((current) => showValidation(current, validation));
  const review = useMutation({
    mutationFn: async () =>
      PlanValidation.parse(
        await apiFetch(joinPaths(kind.planPath(plan.projectId, plan.id), apiPath`/validation`)),
      ),
    onSuccess: show,
  });
  const write = useRezizMutation();
  // Whatever changes the draft makes the answer to either button worthless.
  const isBusy = useIsMutating({ mutationKey: ['fibre'] }) > 0 || review.isPending;

  const { validation } = approval;
  const place = {
    kind: 'popId' in plan ? 'Pop' : 'Muffe',
    projectId: plan.projectId,
    planId: plan.id,
  } as const;
  const input = prepareApproval(plan, approval);

  function validate() {
    write.reset();
    review.mutate();
  }

  function approve(body: PlanApprovalInput) {
    write.mutate(approvePlan(kind, plan, body), {
      onStored: onApproved,
      // Its token is dead.
      onError: (error) => error instanceof ApiError && error.status === 409 && show(),
    });
  }

  return (
    <section className="panel">
      {validation && (
        <ValidationReport
          errorTexts={kind.errorTexts}
          validation={validation}
          approval={approval}
          onChange={onChange}
        />
      )}
      {validation?.valid && <DraftLight place={place} />}
      {write.isPending && <SavingNote />}
      <ErrorAlert error={write.error ?? review.error} />
      <div className="actions">
        <button
          type="button"
          className={validation?.valid ? undefined : 'primary'}
          disabled={isBusy}
          onClick={validate}
        >
          <ListChecks size={20} aria-hidden />
          {t('reziz.validate')}
        </button>
        {validation && (
          <button
            type="button"
            className={validation.valid ? 'primary' : undefined}
            disabled={isBusy || !input}
            onClick={() => input && approve(input)}
          >
            <BadgeCheck size={20} aria-hidden />
            {t('reziz.approve')}
          </button>
        )}
      </div>
    </section>
  );
}
