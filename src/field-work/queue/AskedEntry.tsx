import type { ReactNode } from 'react';
import type { WorkObject } from '../../core/contracts/work.ts';
import { IntoView } from '../../core/ui/IntoView.tsx';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { mayArriveThoughDiscarded } from '../../offline/queue/classifyOperation.ts';
import { TakeBackLink } from '../object/TakeBackLink.tsx';
import { useTakeBack } from '../object/useTakeBack.ts';

interface Props {
  readonly operation: QueuedOperation;
  readonly packages: readonly StoredPackage[];
  readonly children: ReactNode;
}

/** The entry that a link has led to. A splice that was delivered before it could be discarded leads on to its plan. */
export function AskedEntry({ operation, packages, children }: Props) {
  const { wire, syncStatus, splice } = operation;
  const isTooLate = syncStatus === 'SYNCED' || mayArriveThoughDiscarded(operation);
  const owner = packages.flatMap(({ objects }) => objects).find(({ id }) => id === splice?.objectId);
  return (
    <IntoView>
      {children}
      {isTooLate && wire.operationType === 'SPLICE_COMPLETE' && owner && <PlanLink {...wire} owner={owner} />}
    </IntoView>
  );
}

interface PlanLinkProps extends Pick<QueuedOperation['wire'], 'projectId' | 'objectId'> {
  readonly owner: WorkObject;
}

function PlanLink({ projectId, objectId, owner }: PlanLinkProps) {
  const findWayBack = useTakeBack(projectId, owner);
  return <TakeBackLink to={findWayBack(objectId, undefined)} />;
}
