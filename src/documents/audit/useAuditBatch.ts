import { hashKey, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { AuditBatch, type AuditBatchInput, type AuditStepInput } from '../../core/contracts/projectAudit.ts';
import { readAnswer, tryAnswer } from '../../core/contracts/readAnswer.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { auditPath } from './auditPaths.ts';
import { auditQuery } from './auditQuery.ts';

/** Name of the project audit's writes, for `useIsMutating`. */
export const PROJECT_AUDIT = 'projectAudit';

export type ShownBatch = ReturnType<typeof useAuditBatch>;

/** Creates proposals for many closures and POPs, one after the other. The user confirms each of them. */
export function useAuditBatch(projectId: string) {
  const cache = useQueryClient();
  const [batchId, setBatchId] = useState<string>();
  const batches = auditPath(projectId, apiPath`/batches`);
  const write = useServerWrite('everything', { name: PROJECT_AUDIT, onAnswer: showStep });
  const query = useQuery({ ...batchQuery(batchId ?? ''), enabled: batchId !== undefined });
  const batch = query.data;

  function batchQuery(id: string) {
    return auditQuery(projectId, joinPaths(batches, apiPath`/${id || '-'}`), AuditBatch);
  }

  /**
   * Shows the result of a step immediately, since the refetch that follows may fail. Ignores a late answer if
   * another step has changed the batch in the meantime.
   */
  function showStep(answer: unknown, { body }: ServerWrite) {
    const next = tryAnswer(AuditBatch, answer).data;
    if (!next) return;
    const { queryKey } = batchQuery(next.batchId);
    const shown = cache.getQueryData(queryKey);
    if (!shown || hashKey([shown.checkpoint]) !== hashKey([body.checkpoint])) return;
    cache.setQueryData(queryKey, next);
  }

  return {
    batch,
    query,
    isReady: batch?.status === 'READY',
    isBusy: write.isPending,
    error: write.error,
    prepare(input: AuditBatchInput, onStored: () => void) {
      // A batch that isn't continued has no effect.
      const options = { ...longWork, changesNothing: true };
      write.mutate(serverWrite<AuditBatchInput>('POST', batches, input, 'repeatable', options), {
        onStored,
        onSuccess(answer, isLate) {
          const prepared = readAnswer(AuditBatch, answer);
          cache.setQueryData(batchQuery(prepared.batchId).queryKey, prepared);
          keepBatchId(projectId, prepared.batchId);
          // After a late answer, the user may already be preparing another batch, whose form this one would
          // replace.
          if (!isLate) setBatchId(prepared.batchId);
        },
      });
    },
    step(action: AuditStepInput['action']) {
      if (!batch) return;
      const path = joinPaths(batches, apiPath`/${batch.batchId}/step`);
      const input = { checkpoint: batch.checkpoint, action };
      const search = searchChange(
        batchQuery(batch.batchId),
        ({ status, checkpoint }) =>
          status !== 'READY' ||
          (action === 'APPLY_NEXT' && hashKey([checkpoint]) !== hashKey([batch.checkpoint])),
      );
      write.mutate(serverWrite<AuditStepInput>('POST', path, input, search, longWork));
    },
    canResume: readBatchId(projectId) !== null,
    /** Shows the last batch that was prepared in this window. Does nothing if the batch can't be loaded. */
    resume() {
      const id = readBatchId(projectId);
      if (id === null) return;
      cache.fetchQuery({ ...batchQuery(id), staleTime: 0 }).then(
        () => setBatchId(id),
        () => undefined,
      );
    },
  };
}

const longWork = { timeoutMs: LONG_REQUEST_TIMEOUT_MS };

const keyOf = (projectId: string) => `planningBatch:${projectId}`;

function readBatchId(projectId: string): string | null {
  return sessionStorage.getItem(keyOf(projectId));
}

function keepBatchId(projectId: string, batchId: string) {
  sessionStorage.setItem(keyOf(projectId), batchId);
}
