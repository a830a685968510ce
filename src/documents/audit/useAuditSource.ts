import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';

/**
 * The applied import that the audit is based on. It is part of the address, so that it is still chosen when the
 * user returns from its document.
 */
export function useAuditSource() {
  const [id, setId] = useSearchParamState('source');
  const [runId, setRunId] = useSearchParamState('run');
  return {
    id,
    /** The analysis that the import is based on. */
    runId,
    choose(sourceId: string, source: { readonly jobId: string } | undefined) {
      setId(sourceId);
      setRunId(source?.jobId ?? '');
    },
  };
}
