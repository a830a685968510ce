import type { FetchQueryOptions } from '@tanstack/react-query';
import { BadgeCheck } from 'lucide-react';
import { useLayoutEffect } from 'react';
import { type ApiPath, apiPath, joinPaths } from '../core/api/apiPath.ts';
import { searchAnswer } from '../core/api/findWritten.ts';
import { serverWrite } from '../core/api/serverWrite.ts';
import type {
  MuffeWorkspace,
  PopWorkspace,
  WorkspaceApprovalInput,
} from '../core/contracts/networkPlanning.ts';
import { ignoreSecondTap } from '../core/ui/ignoreSecondTap.ts';
import { RunButton } from '../core/ui/RunButton.tsx';
import { SavingNote } from '../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../editing/writing/useFibreWrite.ts';
import { type PlanKind, planPathOf } from '../splice-plans/planKinds.ts';
import { wasApproved } from '../splice-plans/wasApproved.ts';
import { useTexts } from '../translations/useTexts.ts';
import { canApprovePlan } from './canApprovePlan.ts';
import { PlanningErrorBanner } from './PlanningErrorBanner.tsx';
import { PlanObstacles } from './PlanObstacles.tsx';

interface Props<Workspace> {
  readonly kind: PlanKind;
  readonly projectId: string;
  /** Id of the closure or POP. */
  readonly ownerId: string;
  /** Path of the workspace. */
  readonly path: ApiPath;
  readonly workspace: Workspace;
  readonly query: FetchQueryOptions<Workspace, Error, Workspace>;
  /** Refetches the workspace. Resolves to undefined if that fails. */
  readonly refresh: () => Promise<unknown>;
  /** Whether tubes are selected that aren't part of the plan yet. Approval is then not the main action. */
  readonly isWaiting?: boolean;
}

/** Approves the plan of a closure or POP, or shows what still prevents the approval. */
export function GuidedPlanApproval<Workspace extends MuffeWorkspace | PopWorkspace>(props: Props<Workspace>) {
  useLayoutEffect(ignoreSecondTap, []);
  const { kind, projectId, ownerId, path, workspace, query, refresh, isWaiting = false } = props;
  const write = useFibreWrite();
  const { plan } = workspace;
  const { t } = useTexts();

  function approve({ id: planId, version }: NonNullable<Workspace['plan']>) {
    // New for each attempt, since the server may remember the ids of refused requests. After a lost answer,
    // `settleWrite` replaces it with the id of the earlier attempt.
    const input = { planId, version, requestId: crypto.randomUUID() };
    const search = searchAnswer(query, (now) =>
      now.plan?.id === planId && wasApproved(now.plan) ? now.plan : undefined,
    );
    write.mutate(
      serverWrite<WorkspaceApprovalInput>('POST', joinPaths(path, apiPath`/approve`), input, search, {
        versionOf: planPathOf({ kind, projectId, planId }),
      }),
    );
  }

  return (
    <>
      <PlanningErrorBanner
        error={write.error}
        refresh={() => void refresh().then((fresh) => fresh && write.reset())}
      />
      {write.isPending && <SavingNote />}
      <PlanObstacles kind={kind} ownerId={ownerId} workspace={workspace} />
      {plan && canApprovePlan(workspace) && (
        <div className="actions">
          <RunButton
            className={isWaiting ? undefined : 'primary'}
            isRunning={write.isPending}
            onClick={() => approve(plan)}
          >
            <BadgeCheck size={20} aria-hidden />
            {t('simplePlanning.approve')}
          </RunButton>
        </div>
      )}
    </>
  );
}
