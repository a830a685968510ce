import { Upload } from 'lucide-react';
import { Link } from 'react-router';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { dueOperationPath } from '../../offline/queue/queuedOperationPath.ts';
import { useTexts } from '../../translations/useTexts.ts';

/**
 * Shows how many of the operations are undelivered. Links to the first that needs attention, or else to the first
 * pending one.
 */
export function WaitingWorkLink({ operations }: { readonly operations: readonly QueuedOperation[] }) {
  const { t } = useTexts();
  const waiting = operations.filter((operation) => {
    const { category, isArchived } = classifyOperation(operation);
    return category !== 'SYNCED' && !isArchived;
  });
  if (waiting.length === 0) return null;
  return (
    <Link to={dueOperationPath('queue', waiting)} className="waiting-work">
      <Upload size={20} aria-hidden />
      {t('offlineField.pending', { count: waiting.length })}
    </Link>
  );
}
