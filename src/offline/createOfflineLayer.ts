import { createDeviceAccounts } from './accounts/createDeviceAccounts.ts';
import { createDeviceBootstrap } from './accounts/createDeviceBootstrap.ts';
import { createLegacyMigration } from './accounts/createLegacyMigration.ts';
import { createServerSession } from './accounts/createServerSession.ts';
import type { OfflineLayer, OfflineWindow, QueuedOperation, StoredPackage } from './offlineTypes.ts';
import { createCaptionSettings } from './packages/createCaptionSettings.ts';
import { createPackagePreparation } from './packages/createPackagePreparation.ts';
import { createPackageRenewal } from './packages/createPackageRenewal.ts';
import { createPackageStore } from './packages/createPackageStore.ts';
import { createPackageUpkeep } from './packages/createPackageUpkeep.ts';
import { leaveOutUnshowable } from './packages/leaveOutUnshowable.ts';
import { normalizePackage } from './packages/normalizePackage.ts';
import { createCancelling } from './queue/createCancelling.ts';
import { createEnqueuing } from './queue/createEnqueuing.ts';
import { createFieldWrites } from './queue/createFieldWrites.ts';
import { createLegacyQueueImport } from './queue/createLegacyQueueImport.ts';
import { createOperationQueue } from './queue/createOperationQueue.ts';
import { createQueueIndex } from './queue/createQueueIndex.ts';
import { parseQueuedOperation } from './queue/parseQueuedOperation.ts';
import { createBatchDelivery } from './sync/createBatchDelivery.ts';
import { createDeliveryRecorder } from './sync/createDeliveryRecorder.ts';
import { createDeliveryRenewal } from './sync/createDeliveryRenewal.ts';
import { createDrumCheck } from './sync/createDrumCheck.ts';
import { createManualRetry } from './sync/createManualRetry.ts';
import { createPhotoDelivery } from './sync/createPhotoDelivery.ts';
import { createProjectMarks } from './sync/createProjectMarks.ts';
import { createRunProjects } from './sync/createRunProjects.ts';
import { createRunRequests } from './sync/createRunRequests.ts';
import { createStaleReplay } from './sync/createStaleReplay.ts';
import { createSyncLease } from './sync/createSyncLease.ts';
import { createSyncRun } from './sync/createSyncRun.ts';
import { createSyncScheduler } from './sync/createSyncScheduler.ts';
import { createSyncState } from './sync/createSyncState.ts';
import { createPhotoStorage } from './vault/createPhotoStorage.ts';
import { createRecordCache } from './vault/createRecordCache.ts';
import { createVault } from './vault/createVault.ts';
import { createVaultAccess } from './vault/createVaultAccess.ts';
import { createVaultBudget } from './vault/createVaultBudget.ts';
import { createVaultDatabase } from './vault/createVaultDatabase.ts';
import { createVaultRecords } from './vault/createVaultRecords.ts';

/** Wires up the offline layer of one browser window. */
export function createOfflineLayer(window: OfflineWindow): OfflineLayer {
  const { events, clock, server, isOnline, storageManager, tabStorage } = window;
  const hasNotices = window.channel !== undefined;

  // Vault.
  const access = createVaultAccess(window);
  const database = createVaultDatabase(window, access);
  const records = createVaultRecords(database, access);
  const index = createQueueIndex();
  const operations = createRecordCache<QueuedOperation>({
    access,
    records,
    hasNotices,
    kind: 'operation',
    parse: parseQueuedOperation,
    blockSize: 500,
    onChange: index.take,
    onForget: index.clear,
  });
  const packageCache = createRecordCache<StoredPackage>({
    access,
    records,
    hasNotices,
    kind: 'package',
    blockSize: 1,
    // The cast is safe: decryption verifies the record's kind. The package is normalized, since an older build may
    // have stored it.
    parse: (value) => leaveOutUnshowable(normalizePackage(value as StoredPackage)),
  });
  const budget = createVaultBudget(records, operations);
  const photos = createPhotoStorage(access, records, budget, storageManager);
  const vault = createVault({ access, database, records, budget, operations, packages: packageCache, clock });

  // Queue.
  const holdSyncLease = createSyncLease(database, window);
  const queue = createOperationQueue({ access, records, operations, packages: packageCache, index, clock });
  const enqueuing = createEnqueuing({
    access,
    database,
    records,
    operations,
    packages: packageCache,
    index,
    queue,
    budget,
    photos,
    events,
  });
  const fieldWrites = createFieldWrites({ access, enqueuing, packages: packageCache, clock });
  const cancelling = createCancelling({ access, queue, cache: operations, index, events });
  const legacyQueues = createLegacyQueueImport({ access, queue, enqueuing, tabStorage, clock });

  // Accounts.
  const accounts = createDeviceAccounts({ access, database, vault, clock, keepStorage: photos.keepStorage });
  const migration = createLegacyMigration({
    access,
    database,
    vault,
    accounts,
    queue,
    photos,
    holdSyncLease,
    clock,
  });

  // Packages: copies of the server's data.
  const state = createSyncState(clock, access.raiseChange);
  const serverSession = createServerSession({ access, vault, state, server, clock });
  const packages = createPackageStore({
    access,
    records,
    packages: packageCache,
    budget,
    storageManager,
    clock,
  });
  const marks = createProjectMarks({ access, vault, queue, packages, serverSession, state, events });
  const renewal = createPackageRenewal({ access, packages, marks, serverSession, state, clock });
  // With a timeout, so that a photo doesn't wait for the company's caption on a weak connection.
  const captions = createCaptionSettings({
    access,
    vault,
    server: { apiFetch: serverSession.fetchWithTimeout },
  });
  const preparation = createPackagePreparation({
    access,
    vault,
    packages,
    renewal,
    marks,
    captions,
    serverSession,
    state,
    isOnline,
    clock,
  });
  const upkeep = createPackageUpkeep({
    access,
    packages,
    renewal,
    preparation,
    marks,
    serverSession,
    state,
    isOnline,
    clock,
  });

  // Delivery.
  const requests = createRunRequests({ access, queue, serverSession });
  const projects = createRunProjects({
    requests,
    packages,
    marks,
    serverSession,
    renewInBackground: upkeep.renewInBackground,
  });
  const recorder = createDeliveryRecorder({ queue, marks, state, clock });
  const checkDrums = createDrumCheck({ requests, projects, queue, recorder });
  const replay = createStaleReplay({ access, queue, renewal, serverSession, holdSyncLease });
  const syncRun = createSyncRun({
    window,
    access,
    vault,
    queue,
    serverSession,
    state,
    holdSyncLease,
    requests,
    projects,
    deliverBatch: createBatchDelivery({ requests, checkDrums, recorder, state }),
    deliverPhoto: createPhotoDelivery({ requests, projects, photos, recorder }),
    renewal: createDeliveryRenewal({ requests, access, queue, renewal, marks, state, clock }),
    replay,
    discardWithdrawnPhotos: cancelling.discardWithdrawnPhotos,
  });
  const startSyncScheduler = createSyncScheduler({ window, access, queue, state, syncRun });
  const manualRetry = createManualRetry({ access, queue, enqueuing, photos, serverSession, clock });

  const { getVaultUserId, getVaultIdentity, isVaultOpen, requireVault, assertVaultKey } = access;
  const operationsOfLayer = {
    getVaultUserId,
    getVaultIdentity,
    isVaultOpen,
    requireVault,
    assertVaultKey,
    lockVault: access.lockVault,
    tellSessionChange: access.tellSessionChange,
    ...vault,
    ...photos,
    ...accounts,
    ...migration,
    ...queue,
    ...enqueuing,
    ...fieldWrites,
    ...cancelling,
    ...legacyQueues,
    withSyncLease: <Result>(task: () => Promise<Result>) => holdSyncLease(requireVault(), task),
    ...packages,
    ...renewal,
    ...state,
    ...serverSession,
    ...marks,
    ...manualRetry,
    replayStaleChecklists: replay.replayStaleChecklists,
    ...captions,
    ...preparation,
    ...upkeep,
    runSync: syncRun.runSync,
    startSyncScheduler,
  };
  return {
    ...operationsOfLayer,
    events,
    deviceBootstrap: createDeviceBootstrap({
      window,
      access,
      vault,
      accounts,
      serverSession,
      state,
      layer: operationsOfLayer,
    }),
    close: () => {
      access.close();
      database.close();
    },
  };
}
