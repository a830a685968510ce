import { useQuery, useQueryClient } from '@tanstack/react-query';
import { type ReactNode, useEffect } from 'react';
import { pollWhile } from '../../core/api/polls.ts';
import { refreshQueryFamilies } from '../../core/api/refreshQueries.ts';
import { refreshTable } from '../../core/api/refreshTable.ts';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import type { ServerWriting } from '../../editing/writing/useServerWrite.ts';
import { analysisQuery } from '../workspace/analysisPath.ts';
import { isJobActive } from '../workspace/useAnalysisRun.ts';
import { RunStatus } from './RunStatus.tsx';
import { RunWorkspace } from './RunWorkspace.tsx';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly runId: string;
  readonly write: ServerWriting;
  readonly isEditing: boolean;
  readonly onEditing: (isEditing: boolean) => void;
  /** The controls for choosing or starting another analysis. */
  readonly controls: ReactNode;
}

/** Shows the progress and the results of an analysis. */
export function ShownRun({ projectId, document, runId, write, isEditing, onEditing, controls }: Props) {
  const query = useQuery({
    ...analysisQuery(projectId, runId),
    ...pollWhile(isJobActive),
  });
  const { data: run } = query;
  useRefreshAtEnd(runId, run !== undefined && isJobActive(run));
  return (
    <>
      {run ? (
        <RunStatus projectId={projectId} document={document} run={run} write={write}>
          {controls}
        </RunStatus>
      ) : (
        controls
      )}
      <QueryState query={query} />
      {run && (
        <RunWorkspace
          projectId={projectId}
          document={document}
          run={run}
          write={write}
          isEditing={isEditing}
          onEditing={onEditing}
        />
      )}
    </>
  );
}

/** Refetches the document and its import draft when an analysis ends, since its results change both. */
function useRefreshAtEnd(runId: string, isRunning: boolean) {
  const cache = useQueryClient();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the data is refetched after each analysis
  useEffect(() => {
    if (!isRunning) return undefined;
    return () => void refreshQueryFamilies(cache, refreshTable.recognition);
  }, [cache, runId, isRunning]);
}
