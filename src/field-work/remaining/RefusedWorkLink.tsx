import { TriangleAlert } from 'lucide-react';
import { Link } from 'react-router';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { queuedOperationPath } from '../../offline/queue/queuedOperationPath.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly operation: QueuedOperation;
  readonly projectId: string;
}

/** Links from an object to an operation recorded there that needs attention. */
export function RefusedWorkLink({ operation, projectId }: Props) {
  const { t } = useTexts();
  return (
    <Link to={queuedOperationPath('queue', projectId, operation.wire.operationId)} className="refused-work">
      <TriangleAlert size={20} aria-hidden />
      {t(`offlineField.status.${operation.syncStatus}`)}
    </Link>
  );
}
