/*
 * Answers the administrators' requests about their company's cloud storage. Saving checks the
 * input completely before it changes the company's cloud record; testing, uploading and backing up
 * then work from that record. Entered secrets are reduced to a mark, valid or wrong, and are
 * neither stored nor sent back. Saving and reading return the same view, which is put together
 * from the record on each call.
 */
import { z } from 'zod';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import {
  type CloudConfig,
  CloudConfigInput,
  type CloudJob,
  type CloudProvider,
  type CloudTestResult,
  GoogleAuthMode,
} from '../../src/core/contracts/cloudStorage.ts';
import { trimmedText } from '../../src/core/contracts/fields.ts';
import { nameCloudFolder } from '../../src/core/display/cloudFolder.ts';
import { backUp, retryJob } from '../cloud/backUp.ts';
import { cloudJobView, describeFault } from '../cloud/cloudJobView.ts';
import { describeCredentials, findFault, hasCredentials } from '../cloud/provider.ts';
import { uploadPhotos } from '../cloud/uploadPhotos.ts';
import { request, type SignedInCall } from '../http/request.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import type { CloudRecord, CloudSettings } from '../records/cloud.ts';
import { companyOf } from './companyRequests.ts';
import { languageOf } from './importRequests.ts';

/** Large enough for the key of a service account, which is a whole file. */
const longestBody = 64 * 1024;
/**
 * An empty secret is refused. To keep a stored secret, the client leaves its member out.
 */
const secret = trimmedText(1, 32 * 1024);
const setting = trimmedText(0, 500).optional();

/** With an unknown time zone, the weekly backup would never run. */
const timeZone = trimmedText(1, 100).refine((name) => {
  // The constructor throws a RangeError for an unknown zone, so the comparison is only reached,
  // and is then true, if the zone exists.
  try {
    return new Intl.DateTimeFormat('en', { timeZone: name }) !== undefined;
  } catch {
    return false;
  }
});

/**
 * Strict objects refuse members of other providers, so `clientId` is an error for WEBDAV but
 * allowed for ONEDRIVE. The Record type demands an entry for each provider.
 */
const providerSettings: Readonly<Record<CloudProvider, z.ZodType>> = {
  NONE: z.strictObject({}),
  GOOGLE_DRIVE: z.strictObject({ authMode: GoogleAuthMode, rootFolderId: setting, clientId: setting }),
  ONEDRIVE: z.strictObject({ tenantId: setting, onedriveRootPath: setting, clientId: setting }),
  WEBDAV: z.strictObject({ webdavUrl: setting, webdavUsername: setting }),
  LOCAL_VPS: z.strictObject({ localSubdir: setting }),
};

/** The simulated providers refuse this secret. */
const wrongSecret = 'wrong';

/** The company's cloud storage: its settings, uploads and backups. */
export const cloudRequests = [
  request('GET /cloud/config', { adminOnly: true }, configView),

  request('PUT /cloud/config', { adminOnly: true, maxBytes: longestBody }, (call) => {
    const { cloud } = companyOf(call);
    const { version, credentials = {}, ...settings } = call.read(CloudConfigInput);
    // Only the check counts here; the parsed result is not used. Everything that can be refused
    // comes before the first assignment, so a refused request leaves the record as it was.
    providerSettings[settings.provider].parse(settings.configJson);
    timeZone.parse(settings.backupTimezone);
    // The key separates the secrets by provider and sign-in method, and `members` lists the names
    // that may be entered for this combination.
    const { key, members } = describeCredentials(settings);
    for (const [member, value] of Object.entries(credentials)) {
      if (!members.includes(member)) throw new Refusal(400, 'VALIDATION_ERROR');
      secret.parse(value);
    }
    // A stale version is refused here, before anything is assigned.
    cloud.version = nextVersion(cloud.version, version);
    // None of the photos is at the new place yet.
    if (placeOf(settings) !== placeOf(cloud.settings)) cloud.uploadedPhotos.clear();
    // This has to follow the comparison of the places, which still needs the old settings. Without
    // a provider, storage cannot be enabled, whatever the client sends.
    cloud.settings = { ...settings, enabled: settings.enabled && settings.provider !== 'NONE' };
    storeCredentials(cloud, key, credentials);
    return configView(call);
  }),

  request('POST /cloud/test', { adminOnly: true }, (call): CloudTestResult => {
    const { cloud, name } = companyOf(call);
    const fault = findFault(cloud);
    // The fault itself is stored rather than its text, so each reader gets it described in their
    // own language.
    cloud.lastTest = { at: call.store.now(), fault };
    return fault === null
      ? { ok: true, details: nameCloudFolder(cloud.settings.companyFolderName, name) }
      : { ok: false, error: describeFault(fault, languageOf(call)) };
  }),

  request('GET /cloud/jobs', { adminOnly: true }, (call): { items: CloudJob[] } => {
    // A missing parameter means 50. The minimum of 1 also matters for `slice` below, because
    // `slice(-0)` would return the whole list.
    const limit = z.coerce
      .number()
      .int()
      .min(1)
      .max(200)
      .parse(call.query.get('limit') ?? 50);
    // `slice` makes a copy, so reversing it does not disturb the order of the stored jobs.
    const newest = companyOf(call).cloud.jobs.slice(-limit).reverse();
    return { items: newest.map((job) => cloudJobView(job, languageOf(call))) };
  }),

  request('POST /cloud/sync/photos', { adminOnly: true }, (call) =>
    uploadPhotos(call.store, companyOf(call), call.change()),
  ),

  request('POST /cloud/backup/now', { adminOnly: true }, async (call) => {
    // A failed backup is not a failed request: the answer is a job with the status FAILED and its
    // error.
    const job = await backUp(call.store, companyOf(call), call.change());
    return { job: cloudJobView(job, languageOf(call)) };
  }),

  request('POST /cloud/jobs/:jobId/retry', { adminOnly: true }, async (call) => {
    const job = await retryJob(call.store, companyOf(call), call.param('jobId'));
    return { job: cloudJobView(job, languageOf(call)) };
  }),
];

/** Entered secrets replace only the stored ones with the same name. */
function storeCredentials(
  { credentials }: CloudRecord,
  key: string,
  typed: Readonly<Record<string, string>>,
): void {
  // The input was checked but not trimmed, so the comparison trims it here.
  const states = Object.entries(typed).map(
    ([member, value]) => [member, value.trim() === wrongSecret ? 'WRONG' : 'VALID'] as const,
  );
  // If nothing was entered, no entry is created for this key.
  if (states.length > 0) credentials.set(key, { ...credentials.get(key), ...Object.fromEntries(states) });
}

/**
 * The result changes with the provider, its settings or the folder name, but not with the number
 * of backups to keep. Texts are compared because `configJson` is a new object in each request and
 * would never be identical to the stored one.
 */
function placeOf({ provider, configJson, companyFolderName }: CloudSettings): string {
  return canonicalJson([provider, configJson, companyFolderName]);
}

const testOutcomes = {
  de: { ok: 'erfolgreich', failed: 'fehlgeschlagen' },
  ru: { ok: 'успешно', failed: 'ошибка' },
} as const;

function configView(call: SignedInCall): CloudConfig {
  const { name, cloud } = companyOf(call);
  const { settings, version, lastTest, jobs, forgottenUploads } = cloud;
  const language = languageOf(call);
  const count = (status: CloudJob['status']) => jobs.filter((job) => job.status === status).length;
  // Before the first test there is no `lastTest`, and its three fields are empty.
  // `forgottenUploads` adds to the succeeded jobs in the list: 3 of them and 10 forgotten ones
  // give 13.
  return {
    ...settings,
    version,
    organizationName: name,
    hasCredentials: hasCredentials(cloud),
    lastTestAt: lastTest?.at ?? null,
    lastTestStatus: lastTest && testOutcomes[language][lastTest.fault === null ? 'ok' : 'failed'],
    lastTestError: lastTest && describeFault(lastTest.fault, language),
    queue: {
      pending: count('PENDING'),
      processing: count('PROCESSING'),
      succeeded: count('SUCCEEDED') + forgottenUploads,
      failed: count('FAILED'),
    },
  };
}
