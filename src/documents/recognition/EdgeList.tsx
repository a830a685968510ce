import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { AnalysisJob, ProposedEdge } from '../../core/contracts/recognition.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import type { DocumentFocus } from '../workspace/useDocumentFocus.ts';
import { useListWithOpen } from '../workspace/useListWithOpen.ts';
import { edgesQuery } from './edgesQuery.ts';
import { locateEdge } from './listRegions.ts';
import { ProposedEdgeCard } from './ProposedEdgeCard.tsx';

interface Props {
  readonly projectId: string;
  readonly run: AnalysisJob;
  readonly isEditing: boolean;
  readonly onEditing: (isEditing: boolean) => void;
  /** Closes the open form. If the form contains unsaved input, the user is asked first. */
  readonly onCancel: () => void;
  readonly focus: DocumentFocus;
}

/** Lists the connections that an analysis proposes. */
export function EdgeList({ projectId, run, isEditing, onEditing, onCancel, focus }: Props) {
  const [page, setPage] = useState(1);
  const [open, setOpen] = useState<ProposedEdge>();
  const shown = edgesQuery(projectId, run.id, page);
  const query = useQuery({ ...shown, placeholderData: keepPreviousData });
  const list = useListWithOpen(query, open);

  function toggle(edge: ProposedEdge) {
    const isOpened = edge.id !== open?.id;
    setOpen(isOpened ? edge : undefined);
    focus.focus(isOpened ? locateEdge(edge) : null);
  }

  return (
    <PagedList
      query={list}
      page={page}
      onPage={(next) => {
        setOpen(undefined);
        setPage(next);
      }}
      isHeld={isEditing}
    >
      {(rows) => (
        <div className="panel review-rows">
          {rows.map((edge) => (
            <ProposedEdgeCard
              key={edge.id}
              projectId={projectId}
              runId={run.id}
              list={shown}
              edge={edge}
              isOpen={edge.id === open?.id}
              isEditing={isEditing}
              onToggle={() => toggle(edge)}
              onEditing={onEditing}
              onCancel={onCancel}
              onSource={focus.showSource}
            />
          ))}
        </div>
      )}
    </PagedList>
  );
}
