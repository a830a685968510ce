import { type FetchQueryOptions, useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { holds, readNow } from '../../core/api/findWritten.ts';
import type { Changed } from '../../core/api/refreshQueries.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { useServerWrite } from './useServerWrite.ts';

/**
 * For forms that send several fields of a record without a version: the server would let them undo a colleague's
 * change. Reads the record before each write, and refuses the write if it no longer has the values in `seen`.
 */
export function useUnversionedWrite<Data>(
  changed: Changed,
  seen: ServerWrite['body'],
  record: FetchQueryOptions<Data, Error, Data>,
  find: (record: Data) => object | undefined,
) {
  const cache = useQueryClient();
  /** What this form has sent since its last successful save. If only the answer was lost, the record contains it. */
  const unanswered = useRef<readonly ServerWrite['body'][]>([]);
  return useServerWrite(changed, {
    async send(write, post) {
      const stored = find(await readNow(cache, record));
      // Leaves out secrets, which the record never contains.
      const sent = Object.fromEntries(Object.keys(seen).map((name) => [name, write.body[name]]));
      const known = [...unanswered.current, sent];
      if (stored && ![seen, ...known].some((state) => holds(stored, state))) {
        throw new ApiError(409, 'STALE_WRITE');
      }
      unanswered.current = known;
      const answer = await post(write);
      unanswered.current = [];
      return answer;
    },
  });
}
