import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { z } from 'zod';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Version } from '../../core/contracts/fields.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import type { PlanApprovalInput, SplicePlanUpdateInput } from '../../core/contracts/splicePlans.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { approvePlan } from '../../splice-plans/approvePlan.ts';
import { fetchValidation } from '../../splice-plans/fetchValidation.ts';
import { PlanErrors } from '../../splice-plans/PlanErrors.tsx';
import type { SplicePlan } from '../../splice-plans/panel/planParts.ts';
import { type PlanKindEntry, planQuery } from '../../splice-plans/planKinds.ts';
import { searchPlan } from '../../splice-plans/searchPlan.ts';
import { useScrollIntoView } from '../../splice-plans/useScrollIntoView.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { isPlanEditable } from '../isPlanEditable.ts';

interface Props {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly plan: SplicePlan;
  readonly onApproved: () => void;
}

const Saved = z.object({ version: Version });

/** Confirms the distribution of a draft, has the server check the draft, and approves it. */
export function PlanApprovalPanel({ kind, plan, onApproved }: Props) {
  const { t } = useTexts();
  const [isConfirmed, setIsConfirmed] = useState(false);
  const write = useFibreWrite();
  const path = kind.planPath(plan.projectId, plan.id);
  const check = useMutation({
    mutationFn: async () => {
      const version = plan.distributionConfirmed ? plan.version : await confirmDistribution();
      return { version, ...(await fetchValidation(path)) };
    },
  });
  // The result of the check doesn't apply to later changes.
  const validation = check.data?.version === plan.version ? check.data : undefined;
  const isBusy = write.isPending || check.isPending;
  const panel = useScrollIntoView(validation);

  async function confirmDistribution(): Promise<Version> {
    const input = { version: plan.version, distributionConfirmed: true };
    const search = searchPlan(
      planQuery(kind, plan.projectId, plan.id),
      ({ distributionConfirmed }) => distributionConfirmed,
    );
    const confirmation = serverWrite<SplicePlanUpdateInput>('PATCH', path, input, search);
    return readAnswer(Saved, await write.mutateAsync(confirmation)).version;
  }

  function approve({ version, validationToken }: Pick<PlanApprovalInput, 'version' | 'validationToken'>) {
    const input = {
      version,
      validationToken,
      confirmReplacement: false,
      acknowledgeCompletedChanges: false,
      carryUnchanged: false,
    };
    write.mutate(approvePlan(kind, plan, input), { onStored: onApproved });
  }

  return (
    <section ref={panel} className="panel stack">
      <label>
        <input
          type="checkbox"
          checked={isConfirmed}
          onChange={({ target }) => setIsConfirmed(target.checked)}
        />
        {t('reziz.distributionConfirmed')}
      </label>
      {validation && (
        <div role="status" className={validation.valid ? 'done-note' : 'work-warning'}>
          <p>{t(validation.valid ? 'simplePlanning.valid' : 'simplePlanning.invalid')}</p>
          <PlanErrors errorTexts={kind.errorTexts} errors={validation.errors} />
        </div>
      )}
      {isBusy && <SavingNote />}
      <ErrorAlert error={check.error ?? write.error} />
      <div className="actions">
        <GatedButton
          disabledReason={isConfirmed ? undefined : t('planning.confirmFirst')}
          isRunning={isBusy}
          onClick={() => check.mutate()}
        >
          {t('simplePlanning.check')}
        </GatedButton>
        {validation?.valid && isPlanEditable(plan) && (
          <RunButton className="primary" isRunning={isBusy} onClick={() => approve(validation)}>
            {t('simplePlanning.approve')}
          </RunButton>
        )}
      </div>
    </section>
  );
}
