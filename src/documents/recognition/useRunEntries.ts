import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type ImportEntry, ImportEntryPage } from '../../core/contracts/importEntries.ts';
import { type AnalysisJob, FieldEvidencePage } from '../../core/contracts/recognition.ts';
import { analysisPath } from '../workspace/analysisPath.ts';
import { isJobActive } from '../workspace/useAnalysisRun.ts';

export interface EntryFilter {
  readonly search: string;
  readonly category: string;
  readonly objectType: string;
}

interface Place {
  readonly runId: string;
  readonly page: number;
  readonly selected?: ImportEntry | undefined;
  readonly evidencePage: number;
}

export type RunEntries = ReturnType<typeof useRunEntries>;

/**
 * The results of an analysis: a page of its entries, the selected entry, and the places where the selected entry
 * was found.
 */
export function useRunEntries(projectId: string, run: AnalysisJob) {
  const [filter, setFilter] = useState<EntryFilter>({ search: '', category: '', objectType: '' });
  const first: Place = { runId: run.id, page: 1, evidencePage: 1 };
  const [lastPlace, setPlace] = useState(first);
  const place = lastPlace.runId === run.id ? lastPlace : first;
  if (place !== lastPlace) setPlace(place);
  const { page, evidencePage } = place;

  const runPath = analysisPath(projectId, run.id);
  const path = withQuery(joinPaths(runPath, apiPath`/entries`), {
    page,
    category: filter.category || undefined,
    objectType: filter.objectType || undefined,
    search: filter.search,
  });
  const query = useQuery({
    ...readQuery(queryKeys.analysis(projectId, path), path, ImportEntryPage),
    placeholderData: keepPreviousData,
    enabled: !isJobActive(run),
  });
  const selected = query.data?.items.find(({ id }) => id === place.selected?.id) ?? place.selected;

  const evidencePath = withQuery(joinPaths(runPath, apiPath`/evidence`), {
    entryId: selected?.id,
    page: evidencePage,
  });
  const evidence = useQuery({
    ...readQuery(queryKeys.analysis(projectId, evidencePath), evidencePath, FieldEvidencePage),
    enabled: selected !== undefined,
  });

  return {
    query,
    page,
    turnTo: (next: number) => setPlace({ ...first, page: next }),
    filter,
    filterBy(change: Partial<EntryFilter>) {
      setFilter((current) => ({ ...current, ...change }));
      setPlace(first);
    },
    selected,
    select: (entry: ImportEntry | undefined) => setPlace({ ...place, selected: entry, evidencePage: 1 }),
    evidence,
    evidencePage,
    turnEvidenceTo: (next: number) => setPlace({ ...place, evidencePage: next }),
  };
}
