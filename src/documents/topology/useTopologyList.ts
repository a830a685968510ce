import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { AnalysisTopology } from '../../core/contracts/recognition.ts';
import { readDecimal } from '../../core/display/decimals.ts';
import { analysisPath } from '../workspace/analysisPath.ts';

export const TOPOLOGY_SECTIONS = ['edges', 'nodes', 'evs'] as const;
export type TopologySection = (typeof TOPOLOGY_SECTIONS)[number];

export const EVS_LIMITS = { min: 1, max: 1_000_000, places: 0 };

const noFilter = { schacht: '', muffe: '', kvz: '', cable: '', evs: '', status: '', problem: '' };
export type TopologyFilter = typeof noFilter;

export type TopologyList = ReturnType<typeof useTopologyList>;

/**
 * A page of the objects and connections that an analysis has derived. `problem` is the filter that a link has set.
 */
export function useTopologyList(projectId: string, runId: string | undefined, problem: string) {
  const [section, setSection] = useState<TopologySection>(
    problem !== '' && problem !== 'CABLE_END_UNKNOWN' ? 'nodes' : 'edges',
  );
  const [filter, setFilter] = useState<TopologyFilter>({ ...noFilter, problem });
  const [place, setPlace] = useState({ runId, page: 1 });
  const page = place.runId === runId ? place.page : 1;
  const turnTo = (next: number) => setPlace({ runId, page: next });

  const isNumber = typeof readDecimal(filter.evs, EVS_LIMITS) === 'number';
  const filled = Object.entries({ ...filter, evs: isNumber ? filter.evs.trim() : '' }).filter(
    ([, value]) => value !== '',
  );
  const path = withQuery(joinPaths(analysisPath(projectId, runId ?? 'none'), apiPath`/topology`), {
    page,
    section,
    ...Object.fromEntries(filled),
  });
  const query = useQuery({
    ...readQuery(queryKeys.derivedTopology(projectId, path), path, AnalysisTopology),
    placeholderData: keepPreviousData,
    enabled: runId !== undefined,
  });
  return {
    query,
    page,
    turnTo,
    section,
    show(next: TopologySection) {
      setSection(next);
      turnTo(1);
    },
    filter,
    filterBy(change: Partial<TopologyFilter>) {
      setFilter((current) => ({ ...current, ...change }));
      turnTo(1);
    },
    clear() {
      setFilter(noFilter);
      turnTo(1);
    },
  };
}
