import { Upload } from 'lucide-react';
import { Link } from 'react-router';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { findQueuedOperations } from '../../offline/queue/findQueuedOperations.ts';
import { dueOperationPath } from '../../offline/queue/queuedOperationPath.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ObjectWork } from './ObjectWork.ts';

/**
 * Shows how many comments on the object are undelivered. Links to the first that needs attention, or else to the
 * first pending one.
 */
export function WaitingComments({ object, queue }: ObjectWork) {
  const { t } = useTexts();
  const waiting = findQueuedOperations(queue, object.id).filter((operation) => {
    const { category, isArchived } = classifyOperation(operation);
    return operation.wire.operationType === 'COMMENT' && category !== 'SYNCED' && !isArchived;
  });
  if (waiting.length === 0) return null;
  return (
    <Link to={dueOperationPath('queue', waiting)} className="waiting-work">
      <Upload size={20} aria-hidden />
      {t('offlineField.pending', { count: waiting.length })}
    </Link>
  );
}
