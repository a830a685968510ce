import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useId } from 'react';
import type { ApiPath } from '../core/api/apiPath.ts';
import { apiFetch } from '../core/api/serverClient.ts';
import { refreshProjectQueries } from './queryKeys.ts';

export interface ProjectWrite {
  readonly path: ApiPath;
  readonly method: 'POST' | 'PATCH' | 'PUT' | 'DELETE';
  readonly body: object;
}

/**
 * The write of projects, their members, cabinets and their comments. It ends when what is shown is fresh again, also
 * after a refusal. `name` lets `useIsMutating` tell that it runs.
 */
export function useProjectWrite(name = 'project') {
  const cache = useQueryClient();
  const mutationKey = [name, useId()];
  const write = useMutation<unknown, Error, ProjectWrite>({
    mutationKey,
    mutationFn: ({ path, method, body }) => apiFetch(path, { method, body: JSON.stringify(body) }),
    onSettled: () => refreshProjectQueries(cache),
  });

  /** One at a time: a button can be hit twice before it is drawn as disabled. */
  const mutate: typeof write.mutate = (...call) => {
    if (cache.isMutating({ mutationKey }) === 0) write.mutate(...call);
  };
  return { ...write, mutate };
}
