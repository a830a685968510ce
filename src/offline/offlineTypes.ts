import type { ServerClient } from '../core/api/createServerClient.ts';
import type { LanguageMode, User } from '../core/contracts/accounts.ts';
import type { OfflinePackage } from '../core/contracts/offlinePackage.ts';
import type { OperationType, OperationWire } from '../core/contracts/operations.ts';
import type { PhotoCaption } from '../core/contracts/photos.ts';
import type { WorkFigures, WorkObject } from '../core/contracts/work.ts';
import type { Clock } from '../core/platform/clock.ts';
import type { CompleteList, ListedEntry } from './packages/listedState.ts';

// ---------------------------------------------------------------------------------------------------------------
// Dependencies injected by a window
// ---------------------------------------------------------------------------------------------------------------

/**
 * Everything that the layer uses from its environment. Injected, so that tests can run several windows in one page.
 */
export interface OfflineWindow {
  readonly databaseFactory: IDBFactory;
  readonly databaseName: string;
  /** Connects this browser's windows; undefined where the platform has no such channel. */
  readonly channel?: Pick<BroadcastChannel, 'postMessage' | 'addEventListener' | 'removeEventListener'>;
  /**
   * Dispatches "online", "focus", "pageshow", "pagehide", "visibilitychange" and "nrv:project-deleted" to the layer,
   * and receives the events that the layer itself dispatches.
   */
  readonly events: EventTarget;
  readonly isVisible: () => boolean;
  readonly isOnline: () => boolean;
  /** The tab's `sessionStorage`. */
  readonly tabStorage: Pick<Storage, 'length' | 'key' | 'getItem' | 'removeItem'>;
  readonly storageManager?: StorageService;
  /** Web Locks shared by this browser's windows; undefined where unsupported. */
  readonly locks?: Pick<LockManager, 'request'> | undefined;
  readonly clock: OfflineClock;
  readonly server: Pick<ServerClient, 'apiFetch' | 'setCsrfToken'>;
  readonly applyLanguageMode: (mode: LanguageMode) => void;
}

export type StorageService = Partial<Pick<StorageManager, 'estimate' | 'persist' | 'persisted'>>;

export interface OfflineClock extends Clock {
  /** Milliseconds, unaffected by changes of the device's clock. */
  readonly monotonic: () => number;
  /** Runs the action once after the delay. Returns a function that cancels it. */
  readonly startTimer: (milliseconds: number, action: () => void) => () => void;
}

// ---------------------------------------------------------------------------------------------------------------
// Stored data
// ---------------------------------------------------------------------------------------------------------------

export interface VaultValues {
  readonly identity: OfflineIdentity;
  readonly package: StoredPackage;
  readonly operation: QueuedOperation;
  readonly photo: { readonly data: string };
  readonly photoThumb: { readonly data: string };
  readonly sync: SyncStatusRecord;
  readonly preparation: PreparationStatusRecord;
  readonly settings: PhotoCaption;
  /** `isUnsent`: whether the language was changed offline and the server doesn't know it yet. */
  readonly preferences: { readonly languageMode?: LanguageMode; readonly isUnsent?: boolean };
}
export type VaultKind = keyof VaultValues;

/** A stored record. Its value is encrypted, and authenticated together with all other members except `bytes`. */
export interface VaultRecord {
  readonly key: string;
  readonly userId: string;
  readonly kind: VaultKind;
  readonly revision: number;
  /** The `localSequence` of an operation, also on its photo records; 0 for every other kind. */
  readonly sequence: number;
  readonly iv: string;
  readonly cipher: string;
  readonly bytes: number;
}

/** A user who may work offline on this device, and until when. */
export interface OfflineIdentity
  extends Pick<
    User,
    'id' | 'name' | 'role' | 'languageMode' | 'login' | 'organizationId' | 'organizationName'
  > {
  readonly verifiedAt: number;
  readonly expiresAt: number;
}

export type DeviceAccount = PassPhraseAccount | DeviceKeyAccount;

/** Legacy format, unlocked with a pass phrase. No longer created. */
export interface PassPhraseAccount {
  readonly userId: string;
  readonly format: 1;
  readonly salt: string;
  readonly iv: string;
  readonly wrapped: string;
  readonly iterations: number;
}

export interface DeviceKeyAccount {
  readonly userId: string;
  readonly format: 2;
  readonly deviceKey: CryptoKey;
  /** Whether the vault may be opened without a sign-in. */
  readonly enabled: boolean;
  readonly migrationToken: string;
  readonly migratedAt: string;
  readonly legacyBackup?: PassPhraseAccount;
}

export const SYNC_STATUSES = [
  'PENDING',
  'SYNCING',
  'SYNCED',
  'CONFLICT',
  'REJECTED',
  'RETRYABLE_ERROR',
] as const;
export type SyncStatus = (typeof SYNC_STATUSES)[number];

/** A version of another record that the server increments when it applies the operation. */
export interface OperationEffect {
  readonly resource: string;
  readonly baseVersion: number;
  readonly delta: number;
}

/** The server's result for an applied operation, stored with all its members. */
export interface ServerResult {
  readonly applied?: boolean;
  readonly appliedAt?: string;
  /** "ALREADY_SATISFIED" if the server already had this state, so that no version was incremented. */
  readonly resolution?: string;
  readonly photoId?: string;
  readonly [further: string]: unknown;
}

export interface DeliveryState {
  readonly syncStatus: SyncStatus;
  readonly lastError: string | null;
  readonly retryCount: number;
  readonly nextRetryAt: number;
}

/** Identifies an operation's splice in a way that still holds after its splice plan has been replaced. */
export interface QueuedSplice {
  /** The closure or POP of the splice. */
  readonly objectId: string;
  /** The spliced tubes by their displayed names. */
  readonly pair: string;
  /** Like `pair`, but by ids and numbers, which survive renamed cables. Absent in operations of older builds. */
  readonly tubes?: string;
  /** Only at a POP: the cabinets that the splice leads to. The server may require them to be complete first. */
  readonly kvzIds?: readonly string[];
}

/** Identifies an operation's cable in a way that still holds after the cable has been replaced. */
export interface QueuedCable {
  readonly name: string;
  /** The object at which the work was done; absent if the package didn't name one. */
  readonly place?: { readonly id: string; readonly name: string };
  /** All objects that the cable connected. */
  readonly objectIds: readonly string[];
  /** Other cables that already existed between the same objects, so none of them is the replacement. */
  readonly besideIds: readonly string[];
}

/** Values of a record, by the member names that writes use. */
export type RecordValues = Readonly<Record<string, unknown>>;

export interface QueuedOperation extends DeliveryState {
  readonly wire: OperationWire;
  readonly localSequence: number;
  readonly effects: readonly OperationEffect[];
  readonly serverResult?: ServerResult;
  /** Only while the project is deleted or inaccessible: the state to restore when the project is back. */
  readonly blockedByDeletion?: DeliveryState;
  /** What the screens showed for each value that the operation sets; absent if the device didn't know. */
  readonly seen?: RecordValues;
  /** The record's version in the data that the user saw; absent for photos and in operations of older builds. */
  readonly shownVersion?: number;
  /**
   * Set if the cable already had the chosen drum when the operation was sent: another user had made the same
   * choice.
   */
  readonly sharesDrum?: true;
  /** Set after a refusal, until the possibly outdated package has been refreshed. */
  readonly awaitsRenewal?: true;
  /** Only for work on a splice; absent in operations of older builds. */
  readonly splice?: QueuedSplice;
  /** Only for work on a cable; absent in operations of older builds. */
  readonly cable?: QueuedCable;
}

export interface PackageProgress {
  readonly totalObjects: number;
  readonly loadedObjects: number;
  readonly complete: boolean;
}

/** A project's package with the device's own metadata. */
export type StoredPackage = OfflinePackage & {
  readonly preparation?: PackageProgress;
  /** Issue time of `progress`, which may be newer than the rest of the package. */
  readonly serverProgressAt?: string;
  /** Whether the project is in the server's trash. It is then hidden, and no new operations are queued for it. */
  readonly deleted?: boolean;
  /** Whether the user has lost access to the project. Its content has then been removed from the device. */
  readonly revoked?: boolean;
};

export interface SyncStatusRecord {
  readonly lastSuccessAt: string;
}

/** Progress of the download of all projects' packages. */
export interface PreparationState {
  readonly running: boolean;
  readonly projects: number;
  readonly ready: number;
  readonly partial: number;
  readonly error: string;
}

/**
 * `running` stays true after an interrupted preparation, so that the next one starts over instead of reusing this
 * one.
 */
export interface PreparationStatusRecord extends PreparationState {
  readonly updatedAt: string;
}

// ---------------------------------------------------------------------------------------------------------------
// API of the layer
// ---------------------------------------------------------------------------------------------------------------

/**
 * The offline API of one window. Errors carry a code as their message; refusals by the server are `ApiError`s.
 * `events` announces "nrv:offline-change" (content or state), "nrv:offline-queue-updated" (something to deliver)
 * and "nrv:offline-lock". Returned operations and packages are frozen, and keep their reference until they change.
 */
export interface OfflineLayer
  extends VaultOperations,
    DeviceAccountOperations,
    QueueOperations,
    PackageOperations,
    SyncOperations,
    ProjectOperations,
    PreparationOperations {
  readonly events: EventTarget;
  readonly deviceBootstrap: DeviceBootstrap;
  /** Closes the database connection and stops listening to other windows. Doesn't stop timers. */
  readonly close: () => void;
}

/** Key and user of an open vault. Async code keeps it to detect that the vault has been locked in the meantime. */
export interface VaultSession {
  readonly key: CryptoKey;
  readonly userId: string;
}

export interface VaultOperations {
  readonly getVaultUserId: () => string;
  readonly getVaultIdentity: () => OfflineIdentity | undefined;
  /** Whether a vault is open that was opened with its device key, not with a pass phrase. */
  readonly isVaultOpen: () => boolean;
  readonly requireVault: () => VaultSession;
  readonly assertVaultKey: (session: VaultSession) => void;
  /** `broadcast` also locks the user's other windows. */
  readonly lockVault: (broadcast?: boolean) => void;
  /** Dispatches "nrv:session-change" in the other windows, so that they check again who is signed in. */
  readonly tellSessionChange: () => void;
  readonly listAccounts: () => Promise<DeviceAccount[]>;
  readonly encryptRecord: <Kind extends VaultKind>(
    kind: Kind,
    id: string,
    value: VaultValues[Kind],
    revision: number,
    sequence?: number,
  ) => Promise<VaultRecord>;
  readonly decryptRecord: (record: VaultRecord) => Promise<unknown>;
  readonly listVaultRecords: (kind?: VaultKind) => Promise<VaultRecord[]>;
  readonly readVaultRecord: <Kind extends VaultKind>(
    kind: Kind,
    id: string,
  ) => Promise<VaultValues[Kind] | undefined>;
  readonly readVaultRecords: <Kind extends VaultKind>(kind: Kind) => Promise<readonly VaultValues[Kind][]>;
  readonly putRecord: <Kind extends VaultKind>(
    kind: Kind,
    id: string,
    value: VaultValues[Kind],
  ) => Promise<void>;
  readonly writeIdentityLease: (user: User) => Promise<void>;
  /** The image of a queued photo as base64. */
  readonly readPhotoData: (operationId: string, thumbnail?: boolean) => Promise<string>;
  readonly deletePhotoData: (operationId: string) => Promise<void>;
  readonly countPhotoBytes: () => Promise<number>;
  readonly checkPhotoBudget: (request: PhotoBudgetRequest) => Promise<PhotoBudgetCheck>;
  readonly requestPersistentStorage: () => Promise<boolean>;
  readonly getDeviceId: () => Promise<string>;
}

export interface PhotoBudgetRequest {
  readonly appPhotoBytes: number;
  readonly requiredBytes?: number;
  readonly photoBudgetBytes?: number;
  readonly storageApi?: StorageService;
}

export interface PhotoBudgetCheck {
  readonly supported: boolean;
  readonly persisted?: boolean;
  readonly quotaBytes?: number;
  readonly usageBytes?: number;
  readonly availableBytes?: number;
  readonly appPhotoBytes: number;
  readonly photoBudgetBytes: number;
  readonly remainingPhotoBudgetBytes: number;
  readonly lowSpace: boolean;
  readonly canStore: boolean;
  readonly reason: 'OK' | 'OFFLINE_QUOTA' | 'BROWSER_QUOTA_LOW';
}

export interface DeviceAccountOperations {
  readonly hasDeviceLogout: (userId: string) => Promise<boolean>;
  readonly readDeviceSession: () => Promise<{ readonly userId: string } | undefined>;
  /** Called with the user of every successful session check. Ends another user's device session. */
  readonly switchDeviceSession: (userId: string) => Promise<void>;
  readonly clearDeviceLogout: (userId: string) => Promise<void>;
  /** Fails if the vault was locked after `generation`, by default the one of the call (see `VaultAccess`). */
  readonly createDeviceVault: (serverUser: User, generation?: number) => Promise<OfflineIdentity>;
  /** Returns undefined if there is no vault to open. Fails under the same condition as `createDeviceVault`. */
  readonly openDeviceVault: (serverUser?: User, generation?: number) => Promise<OfflineIdentity | undefined>;
  readonly logoutDevice: (userId?: string) => Promise<void>;
  readonly unlockLegacyVault: (
    userId: string,
    passPhrase: string,
    serverUser?: User,
    renew?: boolean,
  ) => Promise<OfflineIdentity>;
  /** Returns the identity if the account had already been migrated. */
  readonly migrateLegacyVault: (
    userId: string,
    passPhrase: string,
    serverUser?: User,
  ) => Promise<{ readonly records: number; readonly pending: number } | OfflineIdentity | undefined>;
}

/** An image and its thumbnail, both as base64. */
export interface PhotoAttachment {
  readonly data: string;
  readonly thumb: string;
}

export interface PreparedPhoto {
  readonly wire: OperationWire;
  readonly attachment: PhotoAttachment;
}

/** The work that an entry is about may have disappeared from the package since the user began the entry. */
export interface BegunEntry {
  /** The package at that time, which still names the work. */
  readonly begunWith?: StoredPackage | undefined;
}

/** New values of an operation's members; undefined removes a member. */
export type OperationPatch = {
  readonly [Member in keyof Omit<QueuedOperation, 'localSequence'>]?: QueuedOperation[Member] | undefined;
};

export interface QueueOperations {
  readonly enqueueOperation: (
    wire: OperationWire,
    effects?: readonly OperationEffect[],
    attachment?: PhotoAttachment,
    begunWith?: StoredPackage,
  ) => Promise<QueuedOperation>;
  /** Queues a photo. Fails once the user's offline identity has expired. */
  readonly enqueueWithLease: (photo: PreparedPhoto & BegunEntry) => Promise<QueuedOperation>;
  /** Queues a field write. Returns undefined if data and queue already have its values, which counts as saved. */
  readonly queueFieldOperation: (request: FieldOperationRequest) => Promise<QueuedOperation | undefined>;
  /** The whole queue, ordered by `localSequence`. */
  readonly listOperations: () => Promise<readonly QueuedOperation[]>;
  readonly patchOperation: (operationId: string, patch: OperationPatch) => Promise<void>;
  readonly patchOperations: (
    patches: readonly { readonly id: string; readonly patch: OperationPatch }[],
  ) => Promise<void>;
  readonly purgeSyncedOperations: () => Promise<number>;
  /**
   * Discards an operation and everything that depends on it. Throws "PHOTO_CANCEL_RECONCILE" for a photo that may
   * already be on the server.
   */
  readonly cancelOperation: (operationId: string) => Promise<void>;
  readonly retireLegacyReady: (operationId: string) => Promise<void>;
  readonly migrateLegacyQueues: () => Promise<number>;
  readonly migrateLegacyQueuesOnce: () => Promise<number>;
  readonly withSyncLease: <Result>(task: () => Promise<Result>) => Promise<Result>;
  readonly confirmPhotoDelivery: (operationId: string, serverResult: ServerResult) => Promise<void>;
  /** Resends one refused or waiting operation with the next sync run. */
  readonly retryQueuedOperation: (operationId: string, projectId: string) => Promise<void>;
}

export interface FieldOperationRequest extends BegunEntry {
  readonly projectId: string;
  readonly objectId: string;
  readonly objectType: OperationWire['objectType'];
  readonly operationType: OperationType;
  readonly payload: Readonly<Record<string, unknown>>;
  /** The record's version in the data that the user saw. */
  readonly baseVersion: number;
  /** Issue time of the data that the user saw. If absent, the data is assumed to contain everything delivered. */
  readonly snapshotAt?: string;
  readonly plan?: OperationWire['plan'];
  readonly effects?: readonly OperationEffect[];
}

export interface PackageOperations {
  readonly storePackage: (offlinePackage: StoredPackage) => Promise<void>;
  readonly mergePackage: (partialPackage: OfflinePackage, totalObjects: number) => Promise<void>;
  readonly purgeExpiredPackages: () => Promise<number>;
  readonly deletePackages: () => Promise<void>;
  /** Downloads and stores a project's package, or only some of its objects. */
  readonly refreshPackage: (projectId: string, objectIds?: readonly string[]) => Promise<OfflinePackage>;
  /** Refreshes the objects that contain these records, in the background; without records, the whole project. */
  readonly renewInBackground: (projectId: string, recordIds: readonly string[]) => void;
  /**
   * Downloads the listed projects that the device lacks, and asks the server about stored ones that aren't listed.
   * Runs in the background.
   */
  readonly refreshStoredProjects: (listedProjectIds: readonly string[]) => void;
  /** Downloads the listed objects that the device lacks or has in another state, in the background. */
  readonly refreshStoredWork: (projectId: string, listed: readonly WorkObject[]) => void;
  /**
   * Downloads the stored objects that the device would list differently than the server, in the background: for
   * example, because they were deleted or assigned to another user. Without a `projectId`, the list covers all
   * projects.
   */
  readonly refreshStoredList: (
    list: CompleteList,
    listed: readonly ListedEntry[],
    projectId?: string,
  ) => void;
  /** If the summary differs from the device's copy of the project, refreshes the changes in the background. */
  readonly refreshStoredSummary: (projectId: string, summary: WorkFigures) => void;
}

/** The window's connection to the server, and its sync state. */
export interface SyncState {
  readonly server: boolean;
  readonly syncing: boolean;
  readonly error: string | null;
  readonly lastSyncedCount: number;
  readonly retryAfterAt: number;
}

export interface SyncOperations {
  readonly getSyncState: () => SyncState;
  /**
   * `force` ignores retry delays and also sends operations that were given up, as when the user asks for the run.
   * Never rejects because of a server error.
   */
  readonly runSync: (force?: boolean) => Promise<void>;
  readonly startSyncScheduler: () => () => void;
  readonly markOperationRetryable: (
    operation: QueuedOperation,
    code: string,
    earliestAt?: number,
  ) => Promise<void>;
  readonly replayStaleChecklists: (
    projectId: string,
  ) => Promise<{ readonly acknowledged: readonly string[] }>;
  readonly getRateLimitUntil: () => number;
  readonly getSyncAllowedAt: () => number;
  readonly applyRateLimit: (milliseconds?: number) => void;
  readonly applyBackoff: (code?: string) => void;
  readonly markServerUnreachable: (code?: string) => void;
  readonly markServerReachable: () => void;
  readonly verifyServerSession: () => Promise<{ readonly user: User; readonly csrfToken: string }>;
}

export interface ProjectOperations {
  readonly markProjectDeleted: (projectId: string) => Promise<void>;
  readonly restoreDeletedProject: (projectId: string) => Promise<void>;
  readonly reportBlockedDevice: (projectId: string) => Promise<void>;
  readonly checkStoredProjects: (listedProjectIds: readonly string[]) => Promise<void>;
}

export interface PreparationOperations {
  readonly getPreparationState: () => PreparationState;
  /** Never rejects: errors are part of the preparation state. */
  readonly prepareOfflinePackages: (force?: boolean) => Promise<void>;
  readonly storeCaptionSettings: (userId: string, caption: PhotoCaption) => Promise<void>;
  /** Fetches the photo settings, and stores their validated caption on the device. */
  readonly fetchPhotoSettings: (
    userId: string,
  ) => Promise<{ readonly caption: PhotoCaption; readonly [further: string]: unknown }>;
}

/** State of the application's sign-in query. */
export interface SignInView {
  readonly serverUser?: User;
  /** Whether the server has confirmed the user and no password change is due. */
  readonly verified: boolean;
  readonly unreachable: boolean;
  readonly unauthorized: boolean;
}

export interface DeviceOfflineState {
  /** Whether the first sign-in state is still to be handled. */
  readonly booting: boolean;
  readonly identity?: OfflineIdentity;
  /** The user whose legacy vault must be migrated first. */
  readonly legacy?: string;
  readonly error: string;
  /** Whether the vault stays closed because the device's clock is behind the server's. */
  readonly isClockBehind?: boolean;
}

/** Opens the vault that matches the sign-in, and keeps the device ready for offline work. */
export interface DeviceBootstrap {
  readonly getState: () => DeviceOfflineState;
  readonly subscribe: (listener: () => void) => () => void;
  /**
   * Starts reacting to events, delivering and downloading in the background. Returns a function that stops all of
   * it.
   */
  readonly start: () => () => void;
  /** Takes the current sign-in state. If it has changed, opens the vault that matches it. */
  readonly follow: (signIn: SignInView) => void;
  readonly retry: () => void;
}
