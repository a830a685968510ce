import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { SmartObjectList } from './SmartObjectList.tsx';
import { useRemainingWorkQuery } from './useRemainingWorkQuery.ts';

interface Props {
  readonly projectId: string;
  readonly kind: WorkObjectKind;
  /** If set, only the closures in this manhole are listed. */
  readonly schachtId?: string;
}

/** A project's objects of one kind with their remaining work: the server's list with queued changes applied. */
export function RemainingWorkList({ projectId, kind, schachtId }: Props) {
  const query = useRemainingWorkQuery(projectId);
  const { operations } = useOfflineData();
  return (
    <>
      {query.data && (
        <SmartObjectList workPackage={query.data} kind={kind} schachtId={schachtId} operations={operations} />
      )}
      <QueryState query={query} />
    </>
  );
}
