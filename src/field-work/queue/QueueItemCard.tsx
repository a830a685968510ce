import { Download, Pencil, Trash2, Upload } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { QueuedOperation, StoredPackage, SyncStatus } from '../../offline/offlineTypes.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { findStoredValues } from '../../offline/packages/findStoredValues.ts';
import {
  isArchivedCancelled,
  isArchivedLegacy,
  mayArriveThoughDiscarded,
} from '../../offline/queue/classifyOperation.ts';
import { listDiscardedWith } from '../../offline/queue/listDiscardedWith.ts';
import { isSuperseded } from '../../offline/queue/listSuperseded.ts';
import { canOutliveWork } from '../../offline/sync/adaptToRefusal.ts';
import { type Delivery, DeliveryBadge } from '../../offline/ui/DeliveryBadge.tsx';
import { QueuedPhotoPreview } from '../../photos/QueuedPhotoPreview.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { FieldActions } from '../workspace/useFieldActions.ts';
import {
  describeRefusal,
  findServerValue,
  loadedServerValue,
  nameEntry,
  queuedObjectLabel,
} from './describeOperation.ts';
import { findEntryAgain } from './findEntryAgain.ts';

interface Props extends Pick<FieldActions, 'isBusy' | 'runFieldAction'> {
  readonly operation: QueuedOperation;
  /** The whole queue. */
  readonly operations: readonly QueuedOperation[];
  readonly packages: readonly StoredPackage[];
}

/** One queued operation: its content, its delivery state, and what the user can do about it. */
export function QueueItemCard({ operation, operations, packages, ...actions }: Props) {
  const { t, locale } = useTexts();
  const { wire, syncStatus, lastError, retryCount } = operation;
  const isLegacyReady = wire.operationType === 'KVZ_READY';
  const delivery = chooseDelivery(operation);
  const isQuiet = (delivery === 'waiting' || delivery === 'discarded') && !isLegacyReady;
  const reason = !isLegacyReady && lastError && describeRefusal(operation, lastError, packages);
  const alsoDiscarded = listDiscardedWith(operations, operation);
  return (
    <article
      ref={focusParentOnUnmount}
      className={isQuiet ? 'panel queue-item nothing-due' : 'panel queue-item'}
    >
      <div className="heading">
        <h2>{queuedObjectLabel(operation, packages)}</h2>
        <DeliveryBadge delivery={delivery}>{t(`offlineField.status.${syncStatus}`)}</DeliveryBadge>
      </div>
      <div className="entry">
        <QueuedPhotoPreview operation={operation} />
        <p>{nameEntry(operation, packages)}</p>
        <p className="soft">
          {formatDateTime(wire.createdAt, locale)}
          {(syncStatus === 'RETRYABLE_ERROR' || retryCount > 0) &&
            ` · ${t('offlineField.retries', { count: retryCount })}`}
        </p>
        {delivery === 'discarded' && reason && <p className="soft">{reason}</p>}
      </div>
      {isLegacyReady && syncStatus !== 'SYNCED' && (
        <p className={isArchivedLegacy(operation) ? 'soft' : 'work-warning'}>
          {t(
            isArchivedLegacy(operation)
              ? 'offlineField.legacyKvzReadyDismissed'
              : 'offlineField.legacyKvzReadyNotice',
          )}
        </p>
      )}
      {delivery !== 'discarded' && reason && <p role="alert">{reason}</p>}
      {!isLegacyReady && syncStatus === 'CONFLICT' && (
        <ServerValue>{loadedServerValue(operation, packages)}</ServerValue>
      )}
      {delivery === 'attention' && alsoDiscarded.length > 0 && (
        <div>
          <p>{t('offlineField.goesAlong')}:</p>
          <EntryList entries={alsoDiscarded} packages={packages} />
        </div>
      )}
      {syncStatus !== 'SYNCED' &&
        (isLegacyReady ? (
          <LegacyReadyActions operation={operation} {...actions} />
        ) : (
          <ItemActions
            operation={operation}
            operations={operations}
            packages={packages}
            alsoDiscarded={alsoDiscarded}
            {...actions}
          />
        ))}
    </article>
  );
}

function ServerValue({ children }: { readonly children: string }) {
  const { t } = useTexts();
  return (
    <p>
      {t('offlineField.serverValue')}: <b>{children}</b>
    </p>
  );
}

interface EntryListProps extends Pick<Props, 'packages'> {
  readonly entries: readonly QueuedOperation[];
}

/** Operations that are discarded together, each with the server's current value if known. */
function EntryList({ entries, packages }: EntryListProps) {
  return (
    <ul className="rows">
      {entries.map((entry) => {
        const serverValue = findServerValue(entry, packages);
        return (
          <li key={entry.wire.operationId} className="compared-entry">
            <p>{nameEntry(entry, packages)}</p>
            {serverValue && <ServerValue>{serverValue}</ServerValue>}
          </li>
        );
      })}
    </ul>
  );
}

const deliveries: Record<SyncStatus, Delivery> = {
  PENDING: 'waiting',
  SYNCING: 'waiting',
  SYNCED: 'delivered',
  CONFLICT: 'attention',
  REJECTED: 'attention',
  RETRYABLE_ERROR: 'attention',
};

/** An operation that was discarded before any delivery attempt needs no attention. */
function chooseDelivery(operation: QueuedOperation): Delivery {
  const isSettled = isArchivedCancelled(operation) || isArchivedLegacy(operation);
  return isSettled && !mayArriveThoughDiscarded(operation) ? 'discarded' : deliveries[operation.syncStatus];
}

/** Whether the server has the splice as started but not done. Discarding the operation doesn't undo the start. */
function hasServerStart({ wire }: QueuedOperation, packages: readonly StoredPackage[]): boolean {
  const stored = packages.find(({ project }) => project.id === wire.projectId);
  const values = stored && findStoredValues(stored, wire);
  return wire.operationType === 'SPLICE_COMPLETE' && values?.started === true && !values.completed;
}

/** Returns the first entry with a change that isn't shown yet and that the user hasn't entered again since. */
function findUnsaid(
  entries: readonly QueuedOperation[],
  operations: readonly QueuedOperation[],
  packages: readonly StoredPackage[],
): QueuedOperation | undefined {
  return entries.find((entry) => {
    const stored = packages.find(({ project }) => project.id === entry.wire.projectId);
    const shown = stored && applyPendingOperations(stored, operations);
    return !isSuperseded(entry, operations, (wire) => shown && findStoredValues(shown, wire));
  });
}

type ActionsProps = Omit<Props, 'operations' | 'packages'>;

interface ItemActionsProps extends Props {
  readonly alsoDiscarded: readonly QueuedOperation[];
}

/** The actions for an operation: buttons with text if a decision is due, otherwise small icons. */
function ItemActions({
  operation,
  operations,
  packages,
  alsoDiscarded,
  isBusy,
  runFieldAction,
}: ItemActionsProps) {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const isOnline = useIsOnline();
  const [isDiscarding, setIsDiscarding] = useState(false);
  const { operationId, projectId } = operation.wire;
  const isDue = chooseDelivery(operation) === 'attention';
  // If a photo or comment refers to replaced work, a retry can keep it, so the user needn't discard it.
  const canBeKept = isDue && canOutliveWork(operation);
  const unsaid = findUnsaid([operation, ...alsoDiscarded], operations, packages);
  const entryAgain = unsaid && findEntryAgain(operation, packages, unsaid);
  const isConflict = operation.syncStatus === 'CONFLICT' && !canBeKept && !entryAgain;

  function discard() {
    setIsDiscarding(false);
    void runFieldAction(() => layer.cancelOperation(operationId));
  }

  async function sendAgain() {
    await layer.retryQueuedOperation(operationId, projectId);
    void layer.runSync(true);
  }

  return (
    <div className={isDue ? 'actions' : 'actions quiet'}>
      {canBeKept && (
        <RunButton
          className="primary"
          disabled={isBusy || !isOnline}
          onClick={() => void runFieldAction(sendAgain)}
        >
          <Upload size={20} aria-hidden />
          {t('retry')}
        </RunButton>
      )}
      {entryAgain && (
        <Link className="button primary" to={entryAgain.to}>
          <Pencil size={20} aria-hidden />
          {t('offlineField.enterAgain', { name: entryAgain.name })}
        </Link>
      )}
      <RunButton
        className={isDue ? undefined : 'icon'}
        title={isDue ? undefined : t('offlineField.refreshServer')}
        disabled={isBusy || !isOnline}
        onClick={() =>
          void runFieldAction(() => layer.replayStaleChecklists(projectId), 'offlineField.downloaded')
        }
      >
        <Download size={20} aria-hidden />
        <span className="text">{t('offlineField.refreshServer')}</span>
      </RunButton>
      <RunButton
        className={isConflict ? 'primary danger' : isDue ? undefined : 'icon'}
        title={isDue ? undefined : t('offlineField.keepServer')}
        disabled={isBusy || isArchivedCancelled(operation)}
        onClick={() => setIsDiscarding(true)}
      >
        <Trash2 size={20} aria-hidden />
        <span className="text">{t('offlineField.keepServer')}</span>
      </RunButton>
      {isDiscarding && (
        <ConfirmDialog
          title={t('offlineField.keepServer')}
          onCancel={() => setIsDiscarding(false)}
          onConfirm={discard}
        >
          <EntryList entries={[operation, ...alsoDiscarded]} packages={packages} />
          <p>{t('offlineField.cancelConfirm')}</p>
          {operation.wire.operationType === 'PHOTO_UPLOAD' && <p>{t('offlineField.deletesPhoto')}</p>}
          {hasServerStart(operation, packages) && <p>{t('offlineField.startStays')}</p>}
        </ConfirmDialog>
      )}
    </div>
  );
}

function LegacyReadyActions({ operation, isBusy, runFieldAction }: ActionsProps) {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  return (
    <div className="actions">
      <RunButton
        disabled={isBusy || isArchivedLegacy(operation)}
        onClick={() => void runFieldAction(() => layer.retireLegacyReady(operation.wire.operationId))}
      >
        {t('offlineField.dismissLegacyKvzReady')}
      </RunButton>
    </div>
  );
}
