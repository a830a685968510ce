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

/**
 * Fetches the whole project. The answer can be 20 MiB large, so it isn't compared with the previous one, and is
 * soon removed from the cache.
 */
export function topologyPackageQuery(projectId: string) {
  return queryOptions({
    queryKey: queryKeys.topologyPackage(projectId),
    queryFn: ({ signal }) => loadTopologyPackage(projectId, signal),
    staleTime: 20_000,
    gcTime: 60_000,
    structuralSharing: false,
    // The user may have changed the network on another screen.
    refetchOnMount: 'always',
    refetchInterval: repeatAfterFailure,
  });
}

/**
 * Fetches the project's package, and the EVS numbers of its POPs, since the package only contains EVS that a plan
 * uses.
 */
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

/** Reads the first page of the POP's EVS. Ignores errors, since the plans contain enough to draw the POP. */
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
