import { useState } from 'react';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useLayerState } from '../hooks/useLayerState.ts';
import { useQueueStatus } from '../hooks/useQueueStatus.ts';
import { syncIndicator } from '../sync/syncIndicator.ts';
import { SyncDialog } from './SyncDialog.tsx';
import { SyncIcon } from './SyncIcon.tsx';

/** The header's word on the queue: its state and what is still to be sent; a press tells more. */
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
  // Also without a network one sees that something waits; the connection has its own sign.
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
