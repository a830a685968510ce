import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { SmartObjectList } from './SmartObjectList.tsx';
import { useRemainingWorkQuery } from './useRemainingWorkQuery.ts';

interface Props {
  readonly projectId: string;
  readonly kind: WorkObjectKind;
  /** Only the closures in this manhole. */
  readonly schachtId?: string;
}

/** A project's objects of one kind with what is left to do, as the server knows it and the device adds to it. */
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
