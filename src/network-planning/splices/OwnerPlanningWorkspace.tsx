import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { isPlanEditable } from '../isPlanEditable.ts';
import { LockedPlan } from '../LockedPlan.tsx';
import { networkPointLabel } from '../networkPointLabel.ts';
import { MuffePlanning } from './MuffePlanning.tsx';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
}

/** Plans the splices of a closure, one cable that leads on at a time. */
export function OwnerPlanningWorkspace({ projectId, muffeId }: Props) {
  const { t } = useTexts();
  const path = apiPath`/projects/${projectId}/planning-workspace/MUFFE/${muffeId}`;
  const query = useQuery({
    ...readQuery(queryKeys.reziz('planning-workspace', projectId, muffeId), path, MuffeWorkspace),
    refetchOnWindowFocus: false,
  });
  const workspace = query.data;
  return (
    <>
      {workspace && (
        <section className="muffe-planning" aria-labelledby="muffe-planning">
          <h2 id="muffe-planning">{networkPointLabel(workspace.owner, 'MUFFE')}</h2>
          {isPlanEditable(workspace.plan) ? (
            <MuffePlanning
              projectId={projectId}
              muffeId={muffeId}
              workspace={workspace}
              reload={async () => {
                const { data, isSuccess } = await query.refetch();
                return isSuccess ? data : undefined;
              }}
            />
          ) : (
            <LockedPlan
              projectId={projectId}
              ownerId={muffeId}
              isApproved={workspace.plan?.status === 'APPROVED'}
            >
              <p className="soft">{t('planningFlow.savedCount', { count: workspace.assignments.length })}</p>
            </LockedPlan>
          )}
        </section>
      )}
      <QueryState query={query} />
    </>
  );
}
