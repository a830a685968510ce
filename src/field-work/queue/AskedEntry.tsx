import type { ReactNode } from 'react';
import type { WorkObject } from '../../core/contracts/work.ts';
import { IntoView } from '../../core/ui/IntoView.tsx';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { TakeBackLink } from '../object/TakeBackLink.tsx';
import { useWayBack } from '../object/useWayBack.ts';

interface Props {
  readonly operation: QueuedOperation;
  readonly packages: readonly StoredPackage[];
  readonly children: ReactNode;
}

/** The entry that a link has led to. A splice that was delivered before it could be discarded leads on to its plan. */
export function AskedEntry({ operation, packages, children }: Props) {
  const { wire, syncStatus, splice } = operation;
  const isTooLate = syncStatus === 'SYNCED' && wire.operationType === 'SPLICE_COMPLETE';
  const owner = packages.flatMap(({ objects }) => objects).find(({ id }) => id === splice?.objectId);
  return (
    <IntoView>
      {children}
      {isTooLate && owner && <PlanLink projectId={wire.projectId} object={owner} />}
    </IntoView>
  );
}

function PlanLink({ projectId, object }: { readonly projectId: string; readonly object: WorkObject }) {
  const findWayBack = useWayBack(projectId, object);
  return <TakeBackLink to={findWayBack(undefined)} />;
}
