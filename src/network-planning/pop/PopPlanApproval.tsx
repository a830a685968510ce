import { BadgeCheck } from 'lucide-react';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { WorkspaceApprovalInput } from '../../core/contracts/networkPlanning.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { isPlanEditable } from '../isPlanEditable.ts';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import { type PopWorkspaceProps, popWorkspacePath } from './popWorkspaceQueries.ts';

/** Puts the plan of a POP in force once every tube is placed or in reserve. */
export function PopPlanApproval({ place, workspace: { plan, validation }, refresh }: PopWorkspaceProps) {
  const { t } = useTexts();
  const write = useRezizMutation();
  const [requestId] = useState(() => crypto.randomUUID());

  function approve(input: WorkspaceApprovalInput) {
    const path = joinPaths(popWorkspacePath(place), apiPath`/approve`);
    write.mutate(serverWrite<WorkspaceApprovalInput>('POST', path, input));
  }

  return (
    <>
      <PlanningErrorBanner
        error={write.error}
        refresh={() => void refresh().then((fresh) => fresh && write.reset())}
      />
      {plan && isPlanEditable(plan) && validation?.valid && (
        <div className="actions">
          <button
            type="button"
            className="primary"
            disabled={write.isPending}
            onClick={() => approve({ planId: plan.id, version: plan.version, requestId })}
          >
            <BadgeCheck size={20} aria-hidden />
            {t('simplePlanning.approve')}
          </button>
        </div>
      )}
    </>
  );
}
