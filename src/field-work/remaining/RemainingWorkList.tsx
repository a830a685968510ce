import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { SmartObjectList } from './SmartObjectList.tsx';
import { useRemainingWorkQuery } from './useRemainingWorkQuery.ts';

interface Props {
  readonly projectId: string;
  readonly kind: WorkObjectKind;
  /** Only the closures in this manhole. */
  readonly schachtId?: string;
}

/** A project's objects of one kind with what is left to do, as the server knows it. */
export function RemainingWorkList({ projectId, kind, schachtId }: Props) {
  const { data, error, refetch } = useRemainingWorkQuery(projectId);
  if (data) return <SmartObjectList workPackage={data} kind={kind} schachtId={schachtId} />;
  if (error) return <ErrorState error={error} onRetry={() => void refetch()} />;
  return <LoadingState />;
}
