import { useState } from 'react';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useLayerState } from '../hooks/useLayerState.ts';
import { useQueueStatus } from '../hooks/useQueueStatus.ts';
import { syncIndicator } from '../sync/syncIndicator.ts';
import { SyncDialog } from './SyncDialog.tsx';
import { SyncIcon } from './SyncIcon.tsx';

/** Header button with the sync state and the number of pending operations. Opens the sync dialog. */
export function SyncControl({ viewerId }: { readonly viewerId?: string }) {
  const { t } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const isOnline = useIsOnline();
  const syncState = useLayerState(({ getSyncState }) => getSyncState());
  const queue = useQueueStatus(viewerId);
  const indicator = syncIndicator({
    ...queue,
    online: isOnline,
    syncing: syncState.syncing,
    serverReachable: syncState.server,
    connectivityError: syncState.error,
  });
  const { pending } = queue.summary;
  // Pending work must stay visible offline; the connection state has its own indicator.
  const kind = pending > 0 && indicator.kind === 'offline' ? 'pending' : indicator.kind;

  return (
    <>
      <button
        type="button"
        className={`icon compact-sync ${kind}`}
        aria-label={t('syncControl.title')}
        title={t(`syncControl.${indicator.kind}`)}
        onClick={() => setIsOpen(true)}
      >
        <SyncIcon kind={kind} size={22} />
        {pending > 0 && pending}
      </button>
      {isOpen && (
        <SyncDialog
          indicator={indicator}
          queue={queue}
          errorCode={isOnline ? syncState.error : null}
          canRetry={isOnline && queue.ready && !syncState.syncing}
          onClose={() => setIsOpen(false)}
        />
      )}
    </>
  );
}
