import { FilePlus, Undo2 } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { PlanWithdrawInput } from '../../core/contracts/planning.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type PlanKindEntry, planQuery } from '../planKinds.ts';
import { searchPlan } from '../searchPlan.ts';
import type { SplicePlan } from './planParts.ts';

interface Props {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly plan: SplicePlan;
}

/** The office's tools for the active plan: start a new revision, or withdraw the plan. */
export function ActivePlanTools({ kind, plan: { projectId, id, version } }: Props) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const [isAsking, setIsAsking] = useState(false);

  function openRevisionDialog() {
    const detail = { key: `SplicePlan/${id}`, mode: 'technical' } as const;
    window.dispatchEvent(new CustomEvent('nrv:edit', { detail }));
  }

  function withdraw() {
    const input = { version, confirmed: true } as const;
    const planPath = kind.planPath(projectId, id);
    const path = joinPaths(planPath, apiPath`/withdraw`);
    const isWithdrawn = searchPlan(planQuery(kind, projectId, id), ({ active }) => !active);
    write.mutate(serverWrite<PlanWithdrawInput>('POST', path, input, isWithdrawn, { versionOf: planPath }), {
      onSettled: () => setIsAsking(false),
    });
  }

  return (
    <div className="stack">
      <div className="actions">
        <RunButton isRunning={write.isPending} onClick={openRevisionDialog}>
          <FilePlus size={20} aria-hidden />
          {t('reziz.newRevision')}
        </RunButton>
        <RunButton isRunning={write.isPending} onClick={() => setIsAsking(true)}>
          <Undo2 size={20} aria-hidden />
          {t('reziz.withdraw')}
        </RunButton>
      </div>
      <WithdrawalFailure projectId={projectId} error={write.error} />
      {isAsking && (
        <ConfirmDialog
          title={t('reziz.withdraw')}
          busy={write.isPending}
          onConfirm={withdraw}
          onCancel={() => setIsAsking(false)}
        >
          {write.isPending && <SavingNote />}
          <p>{t('reziz.withdrawWarning')}</p>
        </ConfirmDialog>
      )}
    </div>
  );
}

interface FailureProps {
  readonly projectId: string;
  readonly error: unknown;
}

/** If a technical change still needs the plan, the message links to the project's technical changes. */
function WithdrawalFailure({ projectId, error }: FailureProps) {
  const { t } = useTexts();
  const isNeeded = error instanceof ApiError && error.code === 'TECHNICAL_CHANGE_EXISTS';
  if (!isNeeded) return <ErrorAlert error={error} />;
  return (
    <p role="alert">
      {t('stage322.planNeeded')}{' '}
      <Link to={`/projects/${projectId}?tab=technicalChanges`}>{t('stage322.openChange')}</Link>
    </p>
  );
}
