/*
 * Builds the offline layer on an adjustable clock and wraps it in the steps that a crew takes.
 * Signing in opens the vault, taking a project along stores its package, and the steps for an
 * object then find that package by the object's id. They therefore fail until a package with the
 * object is on the device. Entries, comments and photos are put into the layer's queue, and
 * delivery is a separate step of the layer. The page and the console share one such device.
 */
import { ApiError } from '../../src/core/api/ApiError.ts';
import { apiPath } from '../../src/core/api/apiPath.ts';
import { readAuthSession } from '../../src/core/api/readAuthSession.ts';
import { serverClient } from '../../src/core/api/serverClient.ts';
import type { User } from '../../src/core/contracts/accounts.ts';
import { parseOperationWire } from '../../src/core/contracts/operations.ts';
import { DEFAULT_PHOTO_CAPTION, DEFAULT_PHOTO_POLICY } from '../../src/core/contracts/photos.ts';
import { browserWindow } from '../../src/offline/browserWindow.ts';
import { createOfflineLayer } from '../../src/offline/createOfflineLayer.ts';
import type { OfflineLayer, QueuedOperation, StoredPackage } from '../../src/offline/offlineTypes.ts';
import { snapshotIssuedAt } from '../../src/offline/packages/snapshotIssuedAt.ts';
import { processPhoto } from '../../src/photos/processPhoto.ts';
import { drawCabinet } from '../photos/drawCabinet.ts';
import { queueOriginal } from '../photos/queueOriginal.ts';
import { type AdjustableClock, createAdjustableClock } from './createAdjustableClock.ts';
import { type EntryValue, type FieldEntry, listFieldEntries } from './listFieldEntries.ts';

/**
 * The offline layer as in the application, with an adjustable clock and functions for the steps of a crew's day.
 */
export interface Device {
  /**
   * The layer itself, for steps that have no function here, such as delivering or cancelling
   * operations.
   */
  readonly layer: OfflineLayer;
  readonly clock: AdjustableClock;
  readonly signIn: (login: string, password: string) => Promise<User>;
  readonly signOut: () => Promise<void>;
  /** Downloads a project. Returns its id. */
  readonly takeAlong: (projectName: string) => Promise<string>;
  /**
   * Reads the packages and the queue anew on each call, so the result is a snapshot that does not
   * update itself.
   */
  readonly listEntries: (objectId: string) => Promise<FieldEntry[]>;
  /** Queues a new value for an object. Returns undefined if the object already has this value. */
  readonly enter: (
    objectId: string,
    label: string,
    value: EntryValue,
  ) => Promise<QueuedOperation | undefined>;
  readonly comment: (objectId: string, text: string) => Promise<QueuedOperation | undefined>;
  /**
   * Without a picture, a drawn one is used, so no camera is needed.
   */
  readonly photograph: (objectId: string, picture?: Blob) => Promise<QueuedOperation>;
  /** Queues arbitrary bytes as a photo, to fill up the device quickly. */
  readonly keepPhoto: (objectId: string, bytes: Uint8Array<ArrayBuffer>) => Promise<QueuedOperation>;
  /** Queues a request to remove a photo, to be sent after its upload. */
  readonly removePhoto: (upload: QueuedOperation) => Promise<QueuedOperation>;
}

declare global {
  // Makes the global variable known to the compiler. It has a value only after the page's start
  // script has assigned it.
  interface Window {
    device: Device;
  }
}

export function openDevice(): Device {
  // The address can start the clock ahead of time: ?ahead=3600000 begins one hour in the future.
  // Without the parameter the clock starts at the real time.
  const ahead = Number(new URLSearchParams(window.location.search).get('ahead') ?? 0);
  const clock = createAdjustableClock(ahead);
  // The clock comes last, so it takes precedence over one from the browser's own environment.
  const layer = createOfflineLayer({ ...browserWindow, clock });

  // Nothing on the device changes until the server's answer has been read, so a rejected login
  // leaves the vault as it was. The device's logout for this user is cleared before the vault is
  // created.
  async function signIn(login: string, password: string): Promise<User> {
    const body = JSON.stringify({ login, password });
    // Deliberately not awaited here: the reader of the session takes the promise itself.
    const answer = serverClient.apiFetch(apiPath`/auth/login`, { method: 'POST', body });
    const { user, csrfToken } = await readAuthSession(answer);
    await layer.clearDeviceLogout(user.id);
    serverClient.setCsrfToken(csrfToken);
    await layer.createDeviceVault(user);
    return user;
  }

  // The device comes first, so the local logout does not depend on the server. If it fails, the
  // server is not asked.
  async function signOut(): Promise<void> {
    await layer.logoutDevice();
    // Without a network, the session stays valid on the server. The next sign-in replaces its cookie.
    await serverClient.apiFetch(apiPath`/auth/logout`, { method: 'POST', body: '{}' }).catch(() => undefined);
  }

  // Looks for the exact name on the first page of projects only. If it is not there, the error is
  // created here, in the same form as one from the server, and nothing is downloaded.
  async function takeAlong(projectName: string): Promise<string> {
    const answer = await serverClient.apiFetch(apiPath`/projects?page=1`);
    const { items } = answer as { items: { id: string; name: string }[] };
    const project = items.find(({ name }) => name === projectName);
    if (!project) throw new ApiError(404, 'NOT_FOUND');
    await layer.refreshPackage(project.id);
    return project.id;
  }

  // Takes the first stored package that contains the object. The other steps rely on the error
  // here and need not handle a missing package themselves.
  async function findPackageOf(objectId: string): Promise<StoredPackage> {
    const packages = await layer.readVaultRecords('package');
    const stored = packages.find(({ objects }) => objects.some(({ id }) => id === objectId));
    if (!stored) throw new Error('OFFLINE_PACKAGE_MISSING');
    return stored;
  }

  async function listEntries(objectId: string): Promise<FieldEntry[]> {
    return listFieldEntries(await findPackageOf(objectId), await layer.listOperations(), objectId);
  }

  // Calculates the entries afresh, so the request is based on what is stored at this moment and
  // not on what a screen showed earlier.
  async function enter(objectId: string, label: string, value: EntryValue) {
    const stored = await findPackageOf(objectId);
    const entries = listFieldEntries(stored, await layer.listOperations(), objectId);
    // An entry can vanish between display and input, for example when a splice has been completed.
    // The label then finds nothing, and the step fails with the message below.
    const write = entries.find((entry) => entry.label === label)?.write(value);
    if (!write) throw new Error(`There is no ${label}`);
    // Passes along the time of the snapshot on which this request is based.
    const snapshotAt = snapshotIssuedAt(stored, write);
    return await layer.queueFieldOperation({ ...write, projectId: stored.project.id, snapshotAt });
  }

  // A comment is not based on an earlier value, so its base version is always 0. The fallback for
  // the kind only satisfies the compiler, since the package was found by this very object.
  async function comment(objectId: string, text: string) {
    const { project, objects } = await findPackageOf(objectId);
    return await layer.queueFieldOperation({
      projectId: project.id,
      objectId,
      objectType: objects.find(({ id }) => id === objectId)?.kind ?? 'Kvz',
      operationType: 'COMMENT',
      payload: { text },
      baseVersion: 0,
    });
  }

  // Runs the picture through the application's photo processing, with no position, no watermark
  // and empty labels. The user comes from the open vault, which is therefore required.
  async function photograph(objectId: string, picture?: Blob) {
    const { project, objects } = await findPackageOf(objectId);
    const object = objects.find(({ id }) => id === objectId);
    const photo = await processPhoto(picture ?? (await drawCabinet(1, 320, 240)), {
      projectId: project.id,
      objectId,
      kind: object?.kind ?? 'Kvz',
      source: 'CAMERA',
      userId: layer.requireVault().userId,
      label: object?.label ?? '',
      caption: DEFAULT_PHOTO_CAPTION,
      scope: { type: 'GENERAL' },
      comment: '',
      gps: null,
      watermark: false,
      policy: DEFAULT_PHOTO_POLICY,
      language: 'de',
      unavailableLabel: '',
      approximateLabel: '',
    });
    return await layer.enqueueWithLease(photo);
  }

  // Skips the photo processing, so the bytes need not be a readable image.
  async function keepPhoto(objectId: string, bytes: Uint8Array<ArrayBuffer>) {
    const { project } = await findPackageOf(objectId);
    return await queueOriginal(layer, { projectId: project.id, objectId }, bytes);
  }

  // Reuses the fields of the upload, so that the removal is addressed to the same object.
  async function removePhoto({ wire }: QueuedOperation) {
    // The upload's operation id is also the id of the photo. It is used twice below: as the photo
    // to remove and as the operation that must come first.
    const { operationId: photoId, createdAt, ...target } = wire;
    // The new operation needs an id of its own. Its time comes from the adjustable clock, so it
    // fits in with the other operations after time has been moved.
    return await layer.enqueueOperation(
      parseOperationWire({
        ...target,
        operationId: crypto.randomUUID(),
        operationType: 'PHOTO_DELETE',
        createdAt: new Date(clock.now()).toISOString(),
        dependsOn: [photoId],
        payload: { photoId },
      }),
    );
  }

  // The functions use the variables above and not this, so they can be passed on by themselves, as
  // the page does with signOut.
  return {
    layer,
    clock,
    signIn,
    signOut,
    takeAlong,
    listEntries,
    enter,
    comment,
    photograph,
    keepPhoto,
    removePhoto,
  };
}
