import { useMutation, useQueryClient } from '@tanstack/react-query';
import type { ApiPath } from '../core/api/apiPath.ts';
import { apiFetch } from '../core/api/serverClient.ts';
import { prepareAssignmentBody } from './prepareAssignmentBody.ts';
import { refreshAfterWrite } from './refreshAfterWrite.ts';
import { storePlanAnswer } from './storePlanAnswer.ts';

export interface RezizWrite {
  /** Below "/projects/" and the project's id. */
  readonly path: ApiPath;
  readonly method?: 'POST' | 'PATCH' | 'PUT' | 'DELETE';
  readonly body?: Record<string, unknown>;
}

/**
 * The write of the screens of cables, ducts, POPs and splice plans. It ends when what is shown is fresh again. To repeat
 * a failed one, pass the same object again.
 */
export function useRezizMutation() {
  const cache = useQueryClient();
  return useMutation<unknown, Error, RezizWrite>({
    mutationFn: ({ path, method = 'POST', body }) =>
      apiFetch(path, { method, body: JSON.stringify(prepareAssignmentBody(path, method, body)) }),
    onSuccess: (answer) => storePlanAnswer(cache, answer),
    onSettled: (_answer, error, { path }) => refreshAfterWrite(cache, path, error),
  });
}
