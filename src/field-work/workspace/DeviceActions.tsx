import { RefreshCw } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { summarizeQueue } from '../../offline/queue/summarizeQueue.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { FieldActions } from './useFieldActions.ts';

interface Props extends Pick<FieldActions, 'isBusy' | 'runFieldAction'> {
  readonly operations: readonly QueuedOperation[];
}

/** Shows how much waits for delivery, and contains the actions for everything on the device. */
export function DeviceActions({ operations, isBusy, runFieldAction }: Props) {
  const { t, locale } = useTexts();
  const layer = useOfflineLayer();
  const isOnline = useIsOnline();
  const isSyncing = useLayerState((current) => current.getSyncState().syncing);
  const [isPersistent, setIsPersistent] = useState<boolean>();
  const [isClearing, setIsClearing] = useState(false);
  const usedBytes = useUsedBytes(operations);
  const { pending, attentionCount } = summarizeQueue(operations);
  const size = (usedBytes / 2 ** 20).toLocaleString(locale, {
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
  });
  const counters = [
    t('offlineField.pending', { count: pending }),
    t('offlineField.conflictCount', { count: attentionCount }),
    t('offlineField.storageSize', { size }),
    isPersistent !== undefined &&
      t(isPersistent ? 'offlineField.persistGranted' : 'offlineField.persistNotGranted'),
  ];

  const isHeld = isBusy || isSyncing;
  return (
    <>
      <p role="status">{counters.filter(Boolean).join(' · ')}</p>
      <div className="actions">
        <GatedButton
          className={pending > 0 ? 'primary' : undefined}
          isRunning={isSyncing}
          disabled={isBusy}
          disabledReason={!isOnline && t('photos.needsNetwork')}
          // Doesn't wait for the sync run to end, since the header shows its progress.
          onClick={() => void runFieldAction(async () => void layer.runSync(true).catch(() => undefined))}
        >
          <RefreshCw size={20} className={isSyncing ? 'spinning' : undefined} aria-hidden />
          {t(isSyncing ? 'offlineField.syncing' : 'offlineField.syncNow')}
        </GatedButton>
        <RunButton
          disabled={isHeld}
          onClick={() =>
            void runFieldAction(async () => setIsPersistent(await layer.requestPersistentStorage()))
          }
        >
          {t('offlineField.persist')}
        </RunButton>
      </div>
      <details className="fold">
        <summary>{t('offlineField.makeRoom')}</summary>
        <div className="actions">
          <RunButton disabled={isHeld} onClick={() => setIsClearing(true)}>
            {t('offlineField.clearSnapshots')}
          </RunButton>
          <RunButton disabled={isHeld} onClick={() => void runFieldAction(layer.purgeSyncedOperations)}>
            {t('offlineField.clearAcknowledged')}
          </RunButton>
        </div>
      </details>
      {isClearing && (
        <ConfirmDialog
          title={t('offlineField.clearSnapshots')}
          onCancel={() => setIsClearing(false)}
          onConfirm={() => {
            setIsClearing(false);
            void runFieldAction(layer.deletePackages);
          }}
        >
          <p>{t('offlineField.clearSnapshotsConfirm')}</p>
          <p>{t('offlineField.deletesProjects')}</p>
        </ConfirmDialog>
      )}
    </>
  );
}

/** The storage that the browser counts for this application; 0 if the browser doesn't say. */
function useUsedBytes(operations: readonly QueuedOperation[]): number {
  const layer = useOfflineLayer();
  const [bytes, setBytes] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: measured again after every change of the queue
  useEffect(() => {
    let isCurrent = true;
    layer.checkPhotoBudget({ appPhotoBytes: 0 }).then(
      ({ usageBytes = 0 }) => isCurrent && setBytes(usageBytes),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [layer, operations]);
  return bytes;
}
