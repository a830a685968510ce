import { useQuery } from '@tanstack/react-query';
import { useContext, useEffect } from 'react';
import { Link } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { DraftStoreContext } from '../../editing/DraftStoreContext.ts';
import { releasePlanDrafts } from '../../editing/planDrafts.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { isPlanEditable } from '../isPlanEditable.ts';
import { networkPointLabel } from '../networkPointLabel.ts';
import { MuffePlanning } from './MuffePlanning.tsx';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
}

/** Plans the splices of a closure, one cable that leads on at a time. */
export function OwnerPlanningWorkspace({ projectId, muffeId }: Props) {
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
            <FixedPlan projectId={projectId} muffeId={muffeId} workspace={workspace} />
          )}
        </section>
      )}
      <QueryState query={query} />
    </>
  );
}

/** A plan that only the advanced tools change. */
function FixedPlan({ projectId, muffeId, workspace }: Props & { readonly workspace: MuffeWorkspace }) {
  const { t } = useTexts();
  const drafts = useContext(DraftStoreContext);
  useEffect(() => {
    if (drafts) releasePlanDrafts(drafts, muffeId);
  }, [drafts, muffeId]);

  const isApproved = workspace.plan?.status === 'APPROVED';
  return (
    <section className="panel stack">
      <p role="status">{t(isApproved ? 'planningFlow.approved' : 'planningFlow.revisionNeeded')}</p>
      <p className="soft">{t('planningFlow.savedCount', { count: workspace.assignments.length })}</p>
      <Link className="button" to={`/projects/${projectId}/network-planning/advanced`}>
        {t('planningFlow.revision')}
      </Link>
    </section>
  );
}
