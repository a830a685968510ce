import { RefreshCw } from 'lucide-react';
import { Link } from 'react-router';
import { formatRecentTime } from '../../core/display/formatRecentTime.ts';
import { Modal } from '../../core/ui/Modal.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { useOfflineLayer } from '../hooks/useOfflineLayer.ts';
import type { QueueStatus } from '../hooks/useQueueStatus.ts';
import type { OfflineLayer } from '../offlineTypes.ts';
import { dueOperationPath } from '../queue/queuedOperationPath.ts';
import type { SyncIndicator, SyncIndicatorKind } from '../sync/syncIndicator.ts';
import { SyncIcon } from './SyncIcon.tsx';

interface Props {
  readonly indicator: SyncIndicator;
  readonly queue: QueueStatus;
  /** Why the last sync run or connection check failed. */
  readonly errorCode: string | null;
  readonly canRetry: boolean;
  readonly onClose: () => void;
}

/** Shows the queue's state and when it was last delivered completely, with links to the queue's screens. */
export function SyncDialog({ indicator, queue, errorCode, canRetry, onClose }: Props) {
  const { t, tFirst, locale } = useTexts();
  const layer = useOfflineLayer();
  const { summary, operations, lastSuccessAt } = queue;
  return (
    <Modal
      title={t('syncControl.title')}
      closeLabel={t('photos.close')}
      onClose={onClose}
      closesOnOutsideTap
      actions={
        <>
          {summary.attentionCount > 0 && (
            <Link className="button" to={dueOperationPath('conflicts', operations)} onClick={onClose}>
              {t('offlineField.tabs.conflicts')}
            </Link>
          )}
          <Link className="button" to={dueOperationPath('queue', operations)} onClick={onClose}>
            {t('offlineField.tabs.queue')}
          </Link>
          <button type="button" className="primary" disabled={!canRetry} onClick={() => void retry(layer)}>
            <RefreshCw size={20} aria-hidden />
            {t('retry')}
          </button>
        </>
      }
    >
      <p role="status">
        <span className={`badge ${badgeColors[indicator.kind]}`}>
          <SyncIcon kind={indicator.kind} size={16} />
          {t(`syncControl.${indicator.kind}`)}
        </span>
      </p>
      {errorCode && <p role="alert">{tFirst([`errors.${errorCode}`]) ?? t('syncControl.error')}</p>}
      <ul className="rows">
        <li>
          <span className="grow">{t('syncControl.last')}</span>
          <b>{lastSuccessAt ? formatRecentTime(lastSuccessAt, locale) : t('notSpecified')}</b>
        </li>
        <li>{t('syncControl.pending', { count: summary.pending })}</li>
        <li>{t('syncControl.photos', { count: summary.pendingPhotos })}</li>
        <li>{t('syncControl.errors', { count: indicator.warningCount })}</li>
      </ul>
    </Modal>
  );
}

const badgeColors: Record<SyncIndicatorKind, string> = {
  offline: 'pending',
  syncing: '',
  error: 'attention',
  pending: 'pending',
  synced: 'completed',
  unknown: '',
};

async function retry(layer: OfflineLayer): Promise<void> {
  // The sync control already shows that the queue is unreadable.
  await layer.runSync(true).catch(() => undefined);
  await layer.prepareOfflinePackages(true);
}
