/*
 * Manages whether a company keeps its photos on the server or in one of two simulated cloud
 * drives. Connecting a drive has a fixed order: save its configuration, start to get a state,
 * choose on the consent page, return through the callback to the settings page, and complete with
 * the code and that state. Between start and completion the state waits in `openConsents`. The
 * code chosen becomes the connection's conduct, which later decides what the connection test
 * answers. Handlers change the company's `photoStorage` record in place.
 */
import { randomUUID } from 'node:crypto';
import {
  CloudDrive,
  DRIVE_PATHS,
  type DriveConfig,
  DriveConfigInput,
  DriveConsent,
  type DriveConsentRequest,
  PhotoStorageChoice,
  type PhotoStorageState,
  type StorageTestResult,
} from '../../src/core/contracts/photoStorage.ts';
import { FileAnswer } from '../http/FileAnswer.ts';
import { type Call, publicRequest, request } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import type { DriveConduct, DriveRecord, PhotoStorageRecord } from '../records/photoStorage.ts';
import { companyOf } from './companyRequests.ts';

/** The codes that the simulated consent page can return. Each makes the drive behave in a different way. */
const conductByCode: Readonly<Record<string, DriveConduct>> = {
  allowed: 'WORKS',
  withdrawn: 'ACCESS_WITHDRAWN',
  unreachable: 'OUT_OF_REACH',
};

/**
 * The status is stored with the connection, while the error code goes into the answer of the test.
 * Undefined stands for a drive without failure.
 */
const failureByConduct = {
  WORKS: undefined,
  ACCESS_WITHDRAWN: { status: 'TOKEN_EXPIRED', errorCode: 'PHOTO_DRIVE_AUTH_REQUIRED' },
  OUT_OF_REACH: { status: 'ERROR', errorCode: 'PHOTO_DRIVE_UNAVAILABLE' },
} as const;

/** The storage of a company's photos. The development server simulates the cloud drives. */
export const photoStorageRequests = [
  request('GET /storage/photo', { adminOnly: true }, (call) =>
    storageView(companyOf(call).photoStorage, call.headers.host),
  ),

  request('PUT /storage/photo/:drive/config', { adminOnly: true }, (call) => {
    const { clientId, clientSecret, tenantId = '', rootFolderName } = call.read(DriveConfigInput);
    // Letters, digits, underscores, dots and hyphens are allowed, and so is an empty text, the
    // default if no tenant is sent. `a/b` is refused. The check precedes the changes below, so a
    // refusal leaves the drive as it was.
    if (!/^[\w.-]*$/.test(tenantId)) throw new Refusal(422, 'ONEDRIVE_TENANT_INVALID');
    const drive = companyOf(call).photoStorage.drives[readDrive(call)];
    Object.assign(drive, { clientId, tenantId, rootFolderName });
    // The secret itself isn't stored, only that the company supplied one. If it's left out or
    // empty, the former source stays, so an admin can change the folder name without entering the
    // secret again.
    if (clientSecret) drive.secretSource = 'company';
    return {};
  }),

  request('POST /storage/photo/:drive/connect/start', { adminOnly: true }, (call): DriveConsentRequest => {
    const { drives, openConsents } = companyOf(call).photoStorage;
    const drive = readDrive(call);
    if (!isConfigured(drives[drive])) throw new Refusal(422, `${drive}_NOT_CONFIGURED`);
    const state = randomUUID();
    // Drive and user are remembered with the state, because the completing request has to match
    // both.
    openConsents.set(state, { drive, userId: call.user.id });
    return { authorizationUrl: `${pathOf(drive)}/consent?state=${state}`, state };
  }),

  /** Simulates the page on which the drive's owner allows or refuses access. */
  publicRequest('GET /storage/photo/:drive/consent', {}, (call) => {
    const drive = readDrive(call);
    // The state comes from the query and ends up inside an HTML attribute. Encoding turns a double
    // quote into `%22`, for example, so it can't end the attribute early.
    const state = encodeURIComponent(call.query.get('state') ?? '');
    const choice = (text: string, outcome: string) =>
      `<p><a href="${pathOf(drive)}/callback?${outcome}&amp;state=${state}">${text}</a></p>`;
    return page(`
      <h1>Stand-in for ${drive}</h1>
      <p>May this company keep its photos here?</p>
      ${choice('Allow', 'code=allowed')}
      ${choice('Allow, and withdraw it at once', 'code=withdrawn')}
      ${choice('Allow, and be out of reach from then on', 'code=unreachable')}
      ${choice('Refuse', 'error=access_denied')}`);
  }),

  publicRequest('GET /storage/photo/:drive/callback', {}, (call) => {
    // The settings page learns from `oauthProvider` which drive the outcome belongs to, since the
    // callback's path is gone after the redirect.
    const outcome = new URLSearchParams({ oauthProvider: DRIVE_PATHS[readDrive(call)] });
    for (const [name, value] of call.query) outcome.append(name, value);
    // The outcome follows a `#`, so the browser keeps it for the page's own code and doesn't send
    // it to the server. The delay of 0 makes the browser move on at once.
    return page('', { Refresh: `0;url=/settings?tab=company#${outcome}` });
  }),

  request('POST /storage/photo/:drive/connect/complete', { adminOnly: true }, (call) => {
    const { code, state } = call.read(DriveConsent);
    const { drives, openConsents } = companyOf(call).photoStorage;
    const consent = openConsents.get(state);
    const conduct = conductByCode[code];
    // For an unknown state `consent` is undefined, so its user can't equal the caller and the
    // result is false.
    const isOwn = consent?.userId === call.user.id && consent.drive === readDrive(call);
    if (!isOwn || conduct === undefined) throw new Refusal(409, 'PHOTO_DRIVE_STATE_INVALID');
    // A state can be redeemed once: a second completion finds none and gets 409. A refusal above
    // leaves the state open.
    openConsents.delete(state);
    // The status starts as `CONNECTED` even for a drive that won't work. It changes only when the
    // connection test meets the failure.
    drives[consent.drive].connection = {
      accountEmail: `fotos@${DRIVE_PATHS[consent.drive]}.example`,
      conduct,
      status: 'CONNECTED',
    };
    return {};
  }),

  request('POST /storage/photo/test', { adminOnly: true }, (call): StorageTestResult => {
    const { provider, drives } = companyOf(call).photoStorage;
    if (provider === 'LOCAL_SERVER') return { ok: true };
    const { connection } = drives[provider];
    if (connection === null) return { ok: false, errorCode: 'PHOTO_DRIVE_NOT_CONNECTED' };
    const failure = failureByConduct[connection.conduct];
    if (failure === undefined) return { ok: true };
    // The failure is kept, so `storageView` goes on showing it after this answer.
    connection.status = failure.status;
    return { ok: false, errorCode: failure.errorCode };
  }),

  request('PATCH /storage/photo/provider', { adminOnly: true }, (call) => {
    const { photoStorage } = companyOf(call);
    const { provider } = call.read(PhotoStorageChoice);
    // A connection has to exist, but its conduct isn't considered here. Whether the drive works is
    // checked when a photo is uploaded.
    if (provider !== 'LOCAL_SERVER' && photoStorage.drives[provider].connection === null) {
      throw new Refusal(409, 'PHOTO_DRIVE_NOT_CONNECTED');
    }
    photoStorage.provider = provider;
    return {};
  }),

  request('POST /storage/photo/:drive/disconnect', { adminOnly: true }, (call) => {
    // The chosen provider stays the same. If it is this drive, photo uploads are refused until the
    // drive is connected again or another provider is chosen.
    companyOf(call).photoStorage.drives[readDrive(call)].connection = null;
    return {};
  }),
];

/**
 * The path contains the drive's URL name, which is translated back to its key. An unknown name is
 * refused by `found`.
 */
function readDrive({ param }: Call): CloudDrive {
  return found(CloudDrive.options.find((drive) => DRIVE_PATHS[drive] === param('drive')));
}

/**
 * Any source other than `none` is enough here, whereas `hasClientSecret` in the view is true only
 * for the company's own secret.
 */
function isConfigured({ clientId, secretSource }: DriveRecord): boolean {
  return clientId !== '' && secretSource !== 'none';
}

/** The answer has only one connection state: that of the drive in use, otherwise that of any connected drive. */
function storageView({ provider, drives }: PhotoStorageRecord, host = ''): PhotoStorageState {
  // With local storage, Google Drive takes precedence if both drives are connected. With a drive
  // in use, the other one isn't considered, even if the first has no connection.
  const connection =
    provider === 'LOCAL_SERVER'
      ? (drives.GOOGLE_DRIVE.connection ?? drives.ONEDRIVE.connection)
      : drives[provider].connection;
  const driveView = (drive: CloudDrive): DriveConfig => {
    const { clientId, tenantId, rootFolderName, secretSource } = drives[drive];
    return {
      clientId,
      tenantId,
      rootFolderName,
      secretSource,
      isConfigured: isConfigured(drives[drive]),
      hasClientSecret: secretSource === 'company',
      redirectUri: `http://${host}${pathOf(drive)}/callback`,
    };
  };
  return {
    provider,
    status: connection?.status ?? 'DISCONNECTED',
    accountEmail: connection?.accountEmail ?? '',
    providers: { googleDrive: driveView('GOOGLE_DRIVE'), onedrive: driveView('ONEDRIVE') },
  };
}

/**
 * Browsers need the `/api` prefix, which the paths of the request definitions above don't have.
 */
function pathOf(drive: CloudDrive): string {
  return `/api/storage/photo/${DRIVE_PATHS[drive]}`;
}

/**
 * The body is inserted as it is, so a caller has to encode whatever it takes from the query, as
 * the consent page does with the state.
 */
function page(body: string, headers: Readonly<Record<string, string>> = {}): FileAnswer {
  const html = `<!doctype html><meta name="viewport" content="width=device-width"><title>Consent</title>${body}`;
  return new FileAnswer(Buffer.from(html), 'text/html; charset=utf-8', headers);
}
