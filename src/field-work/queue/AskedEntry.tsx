import { type ReactNode, useEffect, useRef } from 'react';
import type { WorkObject } from '../../core/contracts/work.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { mayArriveThoughDiscarded } from '../../offline/queue/classifyOperation.ts';
import { TakeBackLink } from '../object/TakeBackLink.tsx';
import { useTakeBack } from '../object/useTakeBack.ts';

interface Props {
  readonly operation: QueuedOperation;
  readonly packages: readonly StoredPackage[];
  readonly children: ReactNode;
}

/**
 * The queue entry whose link the user has followed, scrolled into view and focused. If it marks a splice and was
 * delivered before the user could discard it, a link leads to the plan, where the splice can be unmarked.
 */
export function AskedEntry({ operation, packages, children }: Props) {
  const { wire, syncStatus, splice } = operation;
  const entry = useRef<HTMLDivElement>(null);
  useEffect(() => {
    entry.current?.scrollIntoView({ block: 'center' });
    entry.current?.focus({ preventScroll: true });
  }, []);
  const isTooLate = syncStatus === 'SYNCED' || mayArriveThoughDiscarded(operation);
  const owner = packages.flatMap(({ objects }) => objects).find(({ id }) => id === splice?.objectId);
  return (
    <div ref={entry} className="asked-entry" tabIndex={-1}>
      {children}
      {isTooLate && wire.operationType === 'SPLICE_COMPLETE' && owner && <PlanLink {...wire} owner={owner} />}
    </div>
  );
}

interface PlanLinkProps extends Pick<QueuedOperation['wire'], 'projectId' | 'objectId'> {
  readonly owner: WorkObject;
}

function PlanLink({ projectId, objectId, owner }: PlanLinkProps) {
  const findWayBack = useTakeBack(projectId, owner);
  return <TakeBackLink to={findWayBack(objectId, undefined)} />;
}
