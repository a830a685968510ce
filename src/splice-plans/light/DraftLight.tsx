import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import type { MuffeWorkspace, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import type { MuffeSplicePlan, PopSplicePlan } from '../../core/contracts/splicePlans.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { muffeWorkspaceQuery } from '../muffeWorkspaceQuery.ts';
import { popWorkspaceQuery } from '../popWorkspaceQuery.ts';
import { PlanLight } from './PlanLight.tsx';

/** Who gets no light by a draft, where its tubes aren't at hand. */
export function DraftLight({ draft }: { readonly draft: MuffeSplicePlan | PopSplicePlan }) {
  return 'popId' in draft ? <PopDraft draft={draft} /> : <MuffeDraft draft={draft} />;
}

function MuffeDraft({ draft }: { readonly draft: MuffeSplicePlan }) {
  const { id, projectId, muffeId } = draft;
  const query = useQuery(muffeWorkspaceQuery(projectId, muffeId));
  return <LoadedDraft id={id} projectId={projectId} ownerId={muffeId} query={query} />;
}

function PopDraft({ draft }: { readonly draft: PopSplicePlan }) {
  const { id, projectId, popId } = draft;
  const query = useQuery(popWorkspaceQuery({ projectId, popId }));
  return <LoadedDraft id={id} projectId={projectId} ownerId={popId} query={query} />;
}

interface Props {
  readonly id: string;
  readonly projectId: string;
  readonly ownerId: string;
  readonly query: UseQueryResult<MuffeWorkspace | PopWorkspace>;
}

function LoadedDraft({ id, projectId, ownerId, query }: Props) {
  const { data: workspace } = query;
  return (
    <>
      {workspace?.plan?.id === id && (
        <PlanLight projectId={projectId} ownerId={ownerId} workspace={workspace} />
      )}
      <QueryState query={query} />
    </>
  );
}
