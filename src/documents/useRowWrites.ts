import { useState } from 'react';
import { isAnswerLost } from '../core/api/isAnswerLost.ts';
import type { ServerWrite } from '../core/api/serverWrite.ts';
import type { Version } from '../core/contracts/fields.ts';
import type { ListQuery } from '../core/ui/PagedList.tsx';
import type { ServerWriting, WriteCallbacks } from '../editing/useServerWrite.ts';

interface Row {
  readonly id: string;
  readonly version: Version;
}

/** Writes about rows of a list. What was sent without an answer shows in the rows, and then the failure is none. */
export function useRowWrites<Item extends Row>(query: ListQuery<Item>, write: ServerWriting) {
  const [sent, setSent] = useState<readonly Row[]>([]);
  const rows = query.data?.items ?? [];
  const hasArrived =
    isAnswerLost(write.error) &&
    sent.every(({ id, version }) => rows.find((row) => row.id === id)?.version !== version);
  return {
    write: { ...write, error: hasArrived ? null : write.error },
    /** Whether what was sent last has arrived although its answer got lost. */
    hasArrived,
    /** Sends a write about these rows. */
    send(about: readonly Row[], request: ServerWrite, then: WriteCallbacks = {}) {
      setSent(about);
      write.mutate(request, {
        ...then,
        onError(error) {
          then.onError?.(error);
          // Without an answer the list isn't read anew by itself.
          if (isAnswerLost(error)) void query.refetch();
        },
      });
    },
  };
}
