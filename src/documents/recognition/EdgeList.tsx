import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type AnalysisJob, type ProposedEdge, ProposedEdgePage } from '../../core/contracts/recognition.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import type { PageRegion } from '../viewer/PageRegion.ts';
import { useListWithOpen } from '../workspace/useListWithOpen.ts';
import { analysisPath } from './analysisPaths.ts';
import { ProposedEdgeCard } from './ProposedEdgeCard.tsx';

interface Props {
  readonly projectId: string;
  readonly run: AnalysisJob;
  readonly onEditing: (isEditing: boolean) => void;
  /** Takes a step that leaves the open form. */
  readonly beforeChange: (step: () => void) => void;
  readonly onSource: (region: PageRegion) => void;
}

/** The connections that a run proposes. */
export function EdgeList({ projectId, run, onEditing, beforeChange, onSource }: Props) {
  const [place, setPlace] = useState({ runId: run.id, page: 1 });
  const page = place.runId === run.id ? place.page : 1;
  const [edited, setEdited] = useState<ProposedEdge>();
  const runPath = analysisPath(projectId, run.id);
  const path = withQuery(joinPaths(runPath, apiPath`/edges`), { page });
  const query = useQuery({
    ...readQuery(queryKeys.analysis(projectId, path), path, ProposedEdgePage),
    placeholderData: keepPreviousData,
  });
  const list = useListWithOpen(query, edited);

  function edit(edge: ProposedEdge | undefined) {
    setEdited(edge);
    onEditing(edge !== undefined);
  }
  const close = () => beforeChange(() => edit(undefined));
  return (
    <PagedList
      query={list}
      page={page}
      onPage={(next) =>
        beforeChange(() => {
          edit(undefined);
          setPlace({ runId: run.id, page: next });
        })
      }
    >
      {(rows) => (
        <div className="panel review-rows">
          {rows.map((edge) => (
            <ProposedEdgeCard
              key={edge.id}
              projectId={projectId}
              runId={run.id}
              edge={edge}
              isEdited={edge.id === edited?.id}
              isOtherEdited={edited !== undefined && edge.id !== edited.id}
              onEdit={() => edit(edge)}
              onCancel={close}
              onSaved={() => edit(undefined)}
              onSource={onSource}
            />
          ))}
        </div>
      )}
    </PagedList>
  );
}
