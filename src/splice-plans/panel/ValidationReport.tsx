import type { Dispatch, SetStateAction } from 'react';
import type { PlanValidation } from '../../core/contracts/splicePlans.ts';
import { CarryOverConfirm } from '../../editing/CarryOverConfirm.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanErrors } from '../PlanErrors.tsx';
import { type Approval, chooseCarrying, countChanged, countReopened } from './planApproval.ts';

interface Props {
  readonly errorTexts: readonly string[];
  readonly validation: PlanValidation;
  readonly approval: Approval;
  readonly onChange: Dispatch<SetStateAction<Approval>>;
}

/** Shows what a draft lacks, how its approval would affect completed work, and what the office has to confirm. */
export function ValidationReport({ errorTexts, validation, approval, onChange }: Props) {
  const { t } = useTexts();
  const { required, unallocated, errors, replacement, completedResetCount } = validation;
  const change = (part: Partial<Approval>) => onChange((current) => ({ ...current, ...part }));
  return (
    <>
      <div role="status" className={validation.valid ? 'done-note' : 'work-warning'}>
        <p>{t('reziz.validationSummary', { tasks: required, unallocated })}</p>
        <PlanErrors errorTexts={errorTexts} errors={errors} />
      </div>
      {replacement && (
        <label>
          <input
            type="checkbox"
            checked={approval.confirmsReplacement}
            onChange={({ target }) => change({ confirmsReplacement: target.checked })}
          />
          {t('reziz.confirmReplacement')}
        </label>
      )}
      {completedResetCount > 0 && (
        <>
          <p className="work-warning">
            {t('reziz.resetWarning', { count: countReopened(approval), changed: countChanged(validation) })}
          </p>
          <p className="soft">
            {t('editing.unchangedCompleted', { count: validation.unchangedCompletedCount })}
          </p>
          <label>
            <input
              type="checkbox"
              checked={approval.acknowledgesReset}
              onChange={({ target }) => change({ acknowledgesReset: target.checked })}
            />
            {t('reziz.acknowledgeReset')}
          </label>
        </>
      )}
      <CarryOverConfirm
        comparison={validation.comparison}
        checked={approval.carriesUnchanged}
        onChange={(isCarried) => onChange((current) => chooseCarrying(current, isCarried))}
        reason={approval.carryReason}
        onReason={(carryReason) => change({ carryReason })}
      />
    </>
  );
}
