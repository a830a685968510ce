import { Upload } from 'lucide-react';
import { Link } from 'react-router';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { findQueuedOperations } from '../../offline/queue/findQueuedOperations.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ObjectWork } from './ObjectWork.ts';

/** How many comments on the object the server doesn't have yet; leads to them. */
export function WaitingComments({ object, stored, queue }: ObjectWork) {
  const { t } = useTexts();
  const count = findQueuedOperations(queue, object.id).filter((operation) => {
    const { category, isArchived } = classifyOperation(operation);
    return operation.wire.operationType === 'COMMENT' && category !== 'SYNCED' && !isArchived;
  }).length;
  if (count === 0) return null;
  return (
    <Link to={`/offline?screen=queue&project=${stored.project.id}`} className="waiting-work">
      <Upload size={20} aria-hidden />
      {t('offlineField.pending', { count })}
    </Link>
  );
}
