import { findQueuedOperations } from '../../offline/queue/findQueuedOperations.ts';
import { WaitingWorkLink } from '../remaining/WaitingWorkLink.tsx';
import type { ObjectWork } from './ObjectWork.ts';

/** Shows how many comments on the object are undelivered. */
export function WaitingComments({ object, queue }: ObjectWork) {
  const recorded = findQueuedOperations(queue, object.id);
  return <WaitingWorkLink operations={recorded.filter(({ wire }) => wire.operationType === 'COMMENT')} />;
}
