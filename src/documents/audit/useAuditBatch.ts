import { hashKey, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { isAnswerLost } from '../../core/api/isAnswerLost.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { AuditBatch, type AuditBatchInput, type AuditStepInput } from '../../core/contracts/projectAudit.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { auditPath } from './auditPaths.ts';

/** Names the writes of the project audit for `useIsMutating`. */
export const PROJECT_AUDIT = 'projectAudit';

export type ShownBatch = ReturnType<typeof useAuditBatch>;

/** Proposals for many owners, one after the other, each on somebody's word. */
export function useAuditBatch(projectId: string) {
  const cache = useQueryClient();
  const [batchId, setBatchId] = useState<string>();
  const batches = auditPath(projectId, apiPath`/batches`);
  const write = useServerWrite('everything', { name: PROJECT_AUDIT });
  const query = useQuery({ ...batchQuery(batchId ?? ''), enabled: batchId !== undefined });
  const batch = query.data;

  // A step whose answer got lost has moved the batch on; pressed again, it would only be refused.
  const sent = write.variables?.body;
  const hasMovedOn =
    batch !== undefined &&
    sent !== undefined &&
    'checkpoint' in sent &&
    hashKey([sent.checkpoint]) !== hashKey([batch.checkpoint]);

  function batchQuery(id: string) {
    const path = joinPaths(batches, apiPath`/${id || '-'}`);
    return readQuery(queryKeys.projectAudit(projectId, path), path, AuditBatch);
  }

  return {
    batch,
    query,
    isReady: batch?.status === 'READY',
    isBusy: write.isPending,
    error: hasMovedOn ? null : write.error,
    prepare(input: AuditBatchInput) {
      write.mutate(serverWrite<AuditBatchInput>('POST', batches, input), {
        onSuccess(answer) {
          const prepared = AuditBatch.parse(answer);
          cache.setQueryData(batchQuery(prepared.batchId).queryKey, prepared);
          keepBatchId(projectId, prepared.batchId);
          setBatchId(prepared.batchId);
        },
      });
    },
    step(action: AuditStepInput['action']) {
      if (!batch) return;
      const path = joinPaths(batches, apiPath`/${batch.batchId}/step`);
      const input = { checkpoint: batch.checkpoint, action };
      write.mutate(serverWrite<AuditStepInput>('POST', path, input), {
        onError(error) {
          if (isAnswerLost(error)) void query.refetch();
        },
      });
    },
    canResume: readBatchId(projectId) !== null,
    /** Shows the last batch that was prepared in this window. One that is gone changes nothing. */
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

const keyOf = (projectId: string) => `planningBatch:${projectId}`;

function readBatchId(projectId: string): string | null {
  return sessionStorage.getItem(keyOf(projectId));
}

function keepBatchId(projectId: string, batchId: string) {
  sessionStorage.setItem(keyOf(projectId), batchId);
}
