import { queryOptions } from '@tanstack/react-query';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { readPackage } from '../../offline/packages/readPackage.ts';
import type { EvsNumbersByPop } from './buildTopologyModel.ts';

export interface TopologyPackageData {
  readonly pkg: OfflinePackage;
  readonly onlineEvsByPop: EvsNumbersByPop;
}

const EvsNumbers = z.object({ items: z.array(z.object({ number: z.coerce.number() })) });

/** The whole project, which can take 20 MiB: it isn't compared with the last answer, and soon forgotten. */
export function topologyPackageQuery(projectId: string) {
  return queryOptions({
    queryKey: queryKeys.topologyPackage(projectId),
    queryFn: ({ signal }) => loadTopologyPackage(projectId, signal),
    staleTime: 20_000,
    gcTime: 60_000,
    structuralSharing: false,
    // Whoever comes back may have changed the network meanwhile.
    refetchOnMount: 'always',
    refetchInterval: repeatAfterFailure,
  });
}

/** The project's package, and the numbers of the splice units that no plan uses yet. */
export async function loadTopologyPackage(
  projectId: string,
  signal?: AbortSignal,
): Promise<TopologyPackageData> {
  const answer = await apiFetch(apiPath`/projects/${projectId}/offline/package`, {
    signal,
    timeoutMs: LONG_REQUEST_TIMEOUT_MS,
  });
  const pkg = readPackage(projectId, answer);
  const pops = pkg.objects.filter(({ kind }) => kind === 'Pop');
  const numbers = await Promise.all(pops.map(({ id }) => loadEvsNumbers(projectId, id, signal)));
  return { pkg, onlineEvsByPop: Object.assign({}, ...numbers) };
}

/** Of the POP's first page. Without an answer the plans tell enough to draw it. */
async function loadEvsNumbers(
  projectId: string,
  popId: string,
  signal: AbortSignal | undefined,
): Promise<EvsNumbersByPop> {
  try {
    const answer = await apiFetch(apiPath`/projects/${projectId}/pops/${popId}/evs?page=1`, { signal });
    const numbers = readAnswer(EvsNumbers, answer).items.map(({ number }) => number);
    return { [popId]: numbers.filter((number) => Number.isInteger(number) && number > 0) };
  } catch {
    return {};
  }
}
