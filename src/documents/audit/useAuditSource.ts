import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';

/** The applied import that the audit is about, in the address: whoever went to its document comes back to it. */
export function useAuditSource() {
  const [id, setId] = useSearchParamState('source');
  const [runId, setRunId] = useSearchParamState('run');
  return {
    id,
    /** The run that it took over. */
    runId,
    choose(sourceId: string, source: { readonly jobId: string } | undefined) {
      setId(sourceId);
      setRunId(source?.jobId ?? '');
    },
  };
}
