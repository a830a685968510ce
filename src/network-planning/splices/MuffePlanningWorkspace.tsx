import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { muffeWorkspacePath, muffeWorkspaceQuery } from '../../splice-plans/muffeWorkspaceQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { isPlanEditable } from '../isPlanEditable.ts';
import { LockedPlan } from '../LockedPlan.tsx';
import { networkPointLabel } from '../networkPointLabel.ts';
import { MuffePlanning } from './MuffePlanning.tsx';
import type { MuffeQuestion, MuffeWorkspaceProps } from './muffeWorkspaceProps.ts';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
}

/** Plans the splices of a closure, one outgoing cable at a time. */
export function MuffePlanningWorkspace({ projectId, muffeId }: Props) {
  const query = useQuery(muffeWorkspaceQuery(projectId, muffeId));
  const refresh = async () => {
    const { data, isSuccess } = await query.refetch();
    return isSuccess ? data : undefined;
  };
  return (
    <>
      {query.data && (
        <Workspace
          projectId={projectId}
          muffeId={muffeId}
          path={muffeWorkspacePath(projectId, muffeId)}
          workspace={query.data}
          refresh={refresh}
        />
      )}
      <QueryState query={query} />
    </>
  );
}

function Workspace(props: MuffeWorkspaceProps) {
  const { projectId, muffeId, workspace } = props;
  const { plan, owner, assignments } = workspace;
  const { t } = useTexts();
  const [question, ask] = useState<MuffeQuestion>();
  const isEditable = isPlanEditable(plan);
  const heading = useFocusOnChange<HTMLHeadingElement>(isEditable ? (question ?? 'plan') : 'locked');
  return (
    <>
      <h2 ref={heading} tabIndex={-1} className="muffe-name">
        {networkPointLabel(owner, 'MUFFE')}
      </h2>
      {!plan || isEditable ? (
        <MuffePlanning {...props} question={question} onAsk={ask} />
      ) : (
        <LockedPlan projectId={projectId} kind="muffen" ownerId={muffeId} plan={plan} workspace={workspace}>
          <p className="soft">{t('planningFlow.savedCount', { count: assignments.length })}</p>
        </LockedPlan>
      )}
    </>
  );
}
