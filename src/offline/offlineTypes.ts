import type { ServerClient } from '../core/api/createServerClient.ts';
import type { LanguageMode, User } from '../core/contracts/accounts.ts';
import type { OfflinePackage } from '../core/contracts/offlinePackage.ts';
import type { OperationType, OperationWire } from '../core/contracts/operations.ts';
import type { PhotoCaption } from '../core/contracts/photos.ts';
import type { WorkFigures, WorkObject } from '../core/contracts/work.ts';
import type { Clock } from '../core/platform/clock.ts';

// ---------------------------------------------------------------------------------------------------------------
// What a window hands in
// ---------------------------------------------------------------------------------------------------------------

/** Everything outside the layer that it touches, so that several windows can stand side by side in one page. */
export interface OfflineWindow {
  readonly databaseFactory: IDBFactory;
  readonly databaseName: string;
  /** To the other windows of this browser; absent where the platform has no such channel. */
  readonly channel?: Pick<BroadcastChannel, 'postMessage' | 'addEventListener' | 'removeEventListener'>;
  /** Hears "online", "focus", "pageshow", "visibilitychange" and "nrv:project-deleted"; the layer's events go here too. */
  readonly events: EventTarget;
  readonly isVisible: () => boolean;
  readonly isOnline: () => boolean;
  /** The key-value store that lives as long as the tab. */
  readonly tabStorage: Pick<Storage, 'length' | 'key' | 'getItem' | 'removeItem'>;
  readonly storageManager?: StorageService;
  /** Locks between the windows of this browser; absent where the platform has none. */
  readonly locks?: Pick<LockManager, 'request'> | undefined;
  readonly clock: OfflineClock;
  readonly server: Pick<ServerClient, 'apiFetch' | 'setCsrfToken'>;
  readonly applyLanguageMode: (mode: LanguageMode) => void;
}

export type StorageService = Partial<Pick<StorageManager, 'estimate' | 'persist' | 'persisted'>>;

export interface OfflineClock extends Clock {
  /** Milliseconds that no change of the device's time moves. */
  readonly monotonic: () => number;
  /** Runs the action once after the time; gives the way to drop it. */
  readonly startTimer: (milliseconds: number, action: () => void) => () => void;
}

// ---------------------------------------------------------------------------------------------------------------
// What is stored
// ---------------------------------------------------------------------------------------------------------------

/** The value of each kind of record. */
export interface VaultValues {
  readonly identity: OfflineIdentity;
  readonly package: StoredPackage;
  readonly operation: QueuedOperation;
  readonly photo: { readonly data: string };
  readonly photoThumb: { readonly data: string };
  readonly sync: SyncStatusRecord;
  readonly preparation: PreparationStatusRecord;
  readonly settings: PhotoCaption;
  /** `isUnsent`: the language was picked without the server, which doesn't know it yet. */
  readonly preferences: { readonly languageMode?: LanguageMode; readonly isUnsent?: boolean };
}
export type VaultKind = keyof VaultValues;

/** A stored record: the value is encrypted, the other members are authenticated with it. */
export interface VaultRecord {
  readonly key: string;
  readonly userId: string;
  readonly kind: VaultKind;
  readonly revision: number;
  /** The local sequence of an operation and of its photo; 0 for every other kind. */
  readonly sequence: number;
  readonly iv: string;
  readonly cipher: string;
  readonly bytes: number;
}

/** Who may work on this device without the server, and until when. */
export interface OfflineIdentity
  extends Pick<
    User,
    'id' | 'name' | 'role' | 'languageMode' | 'login' | 'organizationId' | 'organizationName'
  > {
  readonly verifiedAt: number;
  readonly expiresAt: number;
}

export type DeviceAccount = PassPhraseAccount | DeviceKeyAccount;

/** The older form, opened with a pass phrase; only ever read. */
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

/** A version of another record that an operation raises when it is applied. */
export interface OperationEffect {
  readonly resource: string;
  readonly baseVersion: number;
  readonly delta: number;
}

/** The server's word on an applied operation, stored whole. */
export interface ServerResult {
  readonly applied?: boolean;
  readonly appliedAt?: string;
  /** "ALREADY_SATISFIED" when the server had the state already and raised no version. */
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

/** Which splice an operation is about, in words that hold when its plan has been replaced. */
export interface QueuedSplice {
  /** Of its closure or POP. */
  readonly objectId: string;
  readonly pair: string;
  /** The same by ids and numbers, which outlast the names of cables; absent in operations of older builds. */
  readonly tubes?: string;
}

/** Which cable an operation is about, in words that hold when it has been replaced. */
export interface QueuedCable {
  readonly name: string;
  /** Where it was worked on; absent where the package didn't tell. */
  readonly place?: { readonly id: string; readonly name: string };
  /** All that it joined. */
  readonly objectIds: readonly string[];
  /** The other cables between the same objects: none of them has come in its place. */
  readonly besideIds: readonly string[];
}

/** What is recorded of something, by the names that writes give it. */
export type RecordValues = Readonly<Record<string, unknown>>;

export interface QueuedOperation extends DeliveryState {
  readonly wire: OperationWire;
  readonly localSequence: number;
  readonly effects: readonly OperationEffect[];
  readonly serverResult?: ServerResult;
  /** The state to return to when the project, now deleted or out of reach, is back. */
  readonly blockedByDeletion?: DeliveryState;
  /** What the screens showed of all that it states; absent where the device didn't know. */
  readonly seen?: RecordValues;
  /** The version of its record in the data that the screens showed; absent in operations of older builds. */
  readonly shownVersion?: number;
  /** The cable had the chosen drum already when it went out: somebody else has chosen the same. */
  readonly sharesDrum?: true;
  /** Refused for something newer on the server, which the stored package may not show yet. */
  readonly awaitsRenewal?: true;
  /** Absent for other work, and in operations of older builds. */
  readonly splice?: QueuedSplice;
  /** The same holds for this one. */
  readonly cable?: QueuedCable;
}

export interface PackageProgress {
  readonly totalObjects: number;
  readonly loadedObjects: number;
  readonly complete: boolean;
}

/** A project's package with what the device notes about it. */
export type StoredPackage = OfflinePackage & {
  readonly preparation?: PackageProgress;
  /** Issue time of the `progress` kept. */
  readonly serverProgressAt?: string;
  /** In the server's trash: hidden, and nothing new is queued for it. */
  readonly deleted?: boolean;
  /** Out of reach for this user: only an empty shell is left. */
  readonly revoked?: boolean;
};

export interface SyncStatusRecord {
  readonly lastSuccessAt: string;
}

/** How far the download of the project packages is. */
export interface PreparationState {
  readonly running: boolean;
  readonly projects: number;
  readonly ready: number;
  readonly partial: number;
  readonly error: string;
}

/** Still marked as running when the preparation broke off: then the next one doesn't rely on it. */
export interface PreparationStatusRecord extends PreparationState {
  readonly updatedAt: string;
}

// ---------------------------------------------------------------------------------------------------------------
// What the layer offers
// ---------------------------------------------------------------------------------------------------------------

/**
 * Field work of one window. Failures are errors whose message is a code such as "OFFLINE_LOCKED"; a refusal of the
 * server is an `ApiError`. Every change is told by an event on `events`: "nrv:offline-change" (content or state),
 * "nrv:offline-queue-updated" (something to deliver) or "nrv:offline-lock". Values handed out are frozen and shared:
 * the same object comes back until its content changes.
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
  /** Ends everything that this window opened: listeners, timers, the connection. */
  readonly close: () => void;
}

/** The key and the user of an open vault at one moment. */
export interface VaultSession {
  readonly key: CryptoKey;
  readonly userId: string;
}

export interface VaultOperations {
  readonly getVaultUserId: () => string;
  readonly getVaultIdentity: () => OfflineIdentity | undefined;
  /** True only for a vault under its device key. */
  readonly isVaultOpen: () => boolean;
  readonly requireVault: () => VaultSession;
  readonly assertVaultKey: (session: VaultSession) => void;
  /** `broadcast` locks the user's other windows too. */
  readonly lockVault: (broadcast?: boolean) => void;
  /** Has the other windows ask who is signed in now; each hears "nrv:session-change". */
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
  /** The image of a queued photo as base64 text. */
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
  /** For the user of every successful session check: ends another user's device session. */
  readonly switchDeviceSession: (userId: string) => Promise<void>;
  readonly clearDeviceLogout: (userId: string) => Promise<void>;
  readonly createDeviceVault: (serverUser: User) => Promise<OfflineIdentity>;
  /** None when there is nothing to open. */
  readonly openDeviceVault: (serverUser?: User) => Promise<OfflineIdentity | undefined>;
  readonly logoutDevice: (userId?: string) => Promise<void>;
  readonly unlockLegacyVault: (
    userId: string,
    passPhrase: string,
    serverUser?: User,
    renew?: boolean,
  ) => Promise<OfflineIdentity>;
  /** The identity when the account had been converted already. */
  readonly migrateLegacyVault: (
    userId: string,
    passPhrase: string,
    serverUser?: User,
  ) => Promise<{ readonly records: number; readonly pending: number } | OfflineIdentity | undefined>;
}

/** The base64 texts of an image and its thumbnail. */
export interface PhotoAttachment {
  readonly data: string;
  readonly thumb: string;
}

export interface PreparedPhoto {
  readonly wire: OperationWire;
  readonly attachment: PhotoAttachment;
}

/** New values of an operation's members; one given as undefined is removed. */
export type OperationPatch = {
  readonly [Member in keyof Omit<QueuedOperation, 'localSequence'>]?: QueuedOperation[Member] | undefined;
};

export interface QueueOperations {
  readonly enqueueOperation: (
    wire: OperationWire,
    effects?: readonly OperationEffect[],
    attachment?: PhotoAttachment,
  ) => Promise<QueuedOperation>;
  /** Queues a photo, only while the user's offline identity is valid. */
  readonly enqueueWithLease: (photo: PreparedPhoto) => Promise<QueuedOperation>;
  /** Queues a field write; none when the data and the queue say the same already, which counts as saved. */
  readonly queueFieldOperation: (request: FieldOperationRequest) => Promise<QueuedOperation | undefined>;
  /** The whole queue in local order. */
  readonly listOperations: () => Promise<readonly QueuedOperation[]>;
  readonly patchOperation: (operationId: string, patch: OperationPatch) => Promise<void>;
  readonly patchOperations: (
    patches: readonly { readonly id: string; readonly patch: OperationPatch }[],
  ) => Promise<void>;
  readonly purgeSyncedOperations: () => Promise<number>;
  /** Discards an operation with all that depend on it. */
  readonly cancelOperation: (operationId: string) => Promise<void>;
  readonly retireLegacyReady: (operationId: string) => Promise<void>;
  readonly migrateLegacyQueues: () => Promise<number>;
  readonly migrateLegacyQueuesOnce: () => Promise<number>;
  readonly withSyncLease: <Result>(task: () => Promise<Result>) => Promise<Result>;
  readonly confirmPhotoDelivery: (operationId: string, serverResult: ServerResult) => Promise<void>;
  /** Sends one refused or waiting operation again with the next run. */
  readonly retryQueuedOperation: (operationId: string, projectId: string) => Promise<void>;
}

export interface FieldOperationRequest {
  readonly projectId: string;
  readonly objectId: string;
  readonly objectType: OperationWire['objectType'];
  readonly operationType: OperationType;
  readonly payload: Readonly<Record<string, unknown>>;
  /** The version of the record that the user saw. */
  readonly baseVersion: number;
  /** Issue time of the data that the user saw; now when absent. */
  readonly snapshotAt?: string;
  readonly plan?: OperationWire['plan'];
  readonly effects?: readonly OperationEffect[];
}

export interface PackageOperations {
  readonly storePackage: (offlinePackage: StoredPackage) => Promise<void>;
  readonly mergePackage: (partialPackage: OfflinePackage, totalObjects: number) => Promise<void>;
  readonly purgeExpiredPackages: () => Promise<number>;
  readonly deletePackages: () => Promise<void>;
  /** Downloads a project's package, whole or for some objects, and stores it. */
  readonly refreshPackage: (projectId: string, objectIds?: readonly string[]) => Promise<OfflinePackage>;
  /** Renews the objects that hold these records, behind the screens; without any, the whole project. */
  readonly renewInPassing: (projectId: string, recordIds: readonly string[]) => void;
  /** Fetches, behind the screens, the projects of a list that the device lacks. */
  readonly followProjects: (listedProjectIds: readonly string[]) => void;
  /** Fetches, behind the screens, the listed objects that the device lacks or knows in another state. */
  readonly followWork: (projectId: string, listed: readonly WorkObject[]) => void;
  /** Renews, behind the screens, what has changed in a project whose figures aren't the device's. */
  readonly followSummary: (projectId: string, summary: WorkFigures) => void;
}

/** How this window stands with the server. */
export interface SyncState {
  readonly server: boolean;
  readonly syncing: boolean;
  readonly error: string | null;
  readonly lastSyncedCount: number;
  readonly retryAfterAt: number;
}

export interface SyncOperations {
  readonly getSyncState: () => SyncState;
  /** `force` for a run that a person asked for. Never fails for what happens on the server. */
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
  /** Never fails: the outcome is the preparation state. */
  readonly prepareOfflinePackages: (force?: boolean) => Promise<void>;
  readonly storeCaptionSettings: (userId: string, caption: PhotoCaption) => Promise<void>;
  /** The answer of the photo settings with its caption checked and kept on the device. */
  readonly fetchPhotoSettings: (
    userId: string,
  ) => Promise<{ readonly caption: PhotoCaption; readonly [further: string]: unknown }>;
}

/** What the sign-in query of the application says. */
export interface SignInView {
  readonly serverUser?: User;
  /** The server confirmed this user, and no password change is due. */
  readonly verified: boolean;
  readonly unreachable: boolean;
  readonly unauthorized: boolean;
}

export interface DeviceOfflineState {
  /** Until the first decision. */
  readonly booting: boolean;
  readonly identity?: OfflineIdentity;
  /** The user whose vault of the older form must be converted first. */
  readonly legacy?: string;
  readonly error: string;
  /** The vault stays closed since the device's clock is behind the server's. */
  readonly isClockBehind?: boolean;
}

/** Opens the vault that fits the sign-in and keeps the device ready for work without a network. */
export interface DeviceBootstrap {
  readonly getState: () => DeviceOfflineState;
  readonly subscribe: (listener: () => void) => () => void;
  /** Begins to listen; gives the way to stop. */
  readonly start: () => () => void;
  /** Takes the current sign-in; a changed one starts a boot run. */
  readonly follow: (signIn: SignInView) => void;
  readonly retry: () => void;
}
