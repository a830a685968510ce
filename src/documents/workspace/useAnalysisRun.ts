import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { pollWhile } from '../../core/api/polls.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type AnalysisJob, AnalysisJobPage } from '../../core/contracts/recognition.ts';
import { documentPath } from '../documentPaths.ts';

interface Options {
  /**
   * Whether to keep the current analysis, since the user is working with it. Otherwise a colleague's newer one
   * replaces it.
   */
  readonly isHeld: boolean;
  /** Whether an analysis can be chosen. By default, those with results can. */
  readonly accepts?: (run: AnalysisJob) => boolean;
  readonly enabled?: boolean;
}

export type AnalysisRunChoice = ReturnType<typeof useAnalysisRun>;

/**
 * The analyses of a document, and the one that a screen shows: the chosen one, or the newest that can be chosen.
 */
export function useAnalysisRun(projectId: string, documentId: string, options: Options) {
  const { isHeld, accepts = hasResults, enabled = true } = options;
  const [page, setPage] = useState(1);
  const [chosenId, setChosenId] = useState<string>();
  const query = useQuery({
    ...analysesQuery(projectId, documentId, page),
    ...pollWhile<AnalysisJobPage>(({ items }) => items.some(isJobActive)),
    placeholderData: keepPreviousData,
    enabled,
  });
  const runs = query.data?.items.filter(accepts) ?? [];
  const runId = chosenId ?? runs[0]?.id;
  if (isHeld && chosenId !== runId) setChosenId(runId);
  return {
    query,
    /** The analyses that can be chosen. */
    runs,
    runId,
    choose: setChosenId,
    page,
    turnTo(next: number) {
      setPage(next);
      setChosenId(undefined);
    },
  };
}

export function analysesQuery(projectId: string, documentId: string, page: number) {
  const path = withQuery(joinPaths(documentPath(projectId, documentId), apiPath`/analyses`), { page });
  return readQuery(queryKeys.analyses(projectId, documentId, page), path, AnalysisJobPage);
}

export function hasResults({ state }: AnalysisJob): boolean {
  return state === 'COMPLETED' || state === 'REVIEW_REQUIRED';
}

/** Whether the analysis is waiting or running. */
export function isJobActive({ state }: AnalysisJob): boolean {
  return state === 'QUEUED' || state === 'RUNNING';
}
