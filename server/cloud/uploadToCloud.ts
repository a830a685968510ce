import { type CloudJob, GoogleAuthMode } from '../../src/core/contracts/cloudStorage.ts';
import { nameCloudFolder } from '../../src/core/display/cloudFolder.ts';
import type { Creation } from '../Change.ts';
import { Refusal } from '../Refusal.ts';
import type { CloudFault, CloudJobRecord, CloudRecord, CloudSettings } from '../records/cloud.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';
import { toFileName } from './toFileName.ts';

export interface CloudUpload {
  readonly kind: CloudJob['kind'];
  /** Below the company's folder: folders, then the file's name. */
  readonly place: readonly string[];
  readonly bytes: Buffer;
}

// In the log. What a failed upload needs to be tried again leaves with it.
const mostJobs = 1000;

/**
 * Brings one file to the company's cloud. The job has ended when it comes back, one way or the other; `cloudJobView`
 * makes it an answer. The same place again replaces the file.
 */
export function uploadToCloud(
  store: Store,
  company: CompanyRecord,
  creation: Creation,
  { kind, place, bytes }: CloudUpload,
): CloudJobRecord {
  requireProvider(company.cloud);
  const remotePath = toRemotePath(company, place);
  // Tried again later, an earlier failure would put the older file in the place of this one.
  dropJobs(store, company.cloud, (job) => job.remotePath === remotePath && job.status !== 'SUCCEEDED');
  const id = creation.newId();
  const job = addJob(store, company, creation, { id, kind, place, source: { folder: 'uploads', id } });
  bringFile(store, company, job, [bytes]);
  if (job.status === 'FAILED') store.files.write('uploads', id, bytes);
  return job;
}

export function requireProvider({ settings }: CloudRecord): void {
  if (settings.provider === 'NONE' || !settings.enabled) {
    throw new Refusal(409, 'CLOUD_PROVIDER_NOT_CONFIGURED');
  }
}

export function addJob(
  store: Store,
  company: CompanyRecord,
  { at }: Creation,
  job: Pick<CloudJobRecord, 'id' | 'kind' | 'place' | 'source'>,
): CloudJobRecord {
  const { cloud } = company;
  const added: CloudJobRecord = {
    ...job,
    status: 'PENDING',
    remotePath: toRemotePath(company, job.place),
    createdAt: at,
    completedAt: null,
    fileSizeBytes: null,
    lastError: null,
    prunedAt: null,
  };
  cloud.jobs.push(added);
  if (cloud.jobs.length > mostJobs) {
    const oldest = cloud.jobs.find((candidate) => !isKeptBackup(candidate));
    if (oldest?.status === 'SUCCEEDED') cloud.forgottenUploads += 1;
    dropJobs(store, cloud, (candidate) => candidate === oldest);
  }
  return added;
}

/** Brings a job's file to where it belongs by today's settings. */
export function bringFile(
  store: Store,
  company: CompanyRecord,
  job: CloudJobRecord,
  parts: readonly Uint8Array[],
): void {
  job.remotePath = toRemotePath(company, job.place);
  job.fileSizeBytes = parts.reduce((sum, { length }) => sum + length, 0);
  job.lastError = findFault(company.cloud) ?? writeFile(store, company, job.remotePath, parts);
  job.status = job.lastError === null ? 'SUCCEEDED' : 'FAILED';
  job.completedAt = store.now();
}

/** Rotation must find the backups that lie in the cloud. */
export function isKeptBackup({ kind, status, prunedAt }: CloudJobRecord): boolean {
  return kind === 'BACKUP' && status === 'SUCCEEDED' && prunedAt === null;
}

export function dropJobs(
  store: Store,
  { jobs }: CloudRecord,
  isDropped: (job: CloudJobRecord) => boolean,
): void {
  for (const job of jobs.filter(isDropped)) {
    jobs.splice(jobs.indexOf(job), 1);
    if (job.source?.folder === 'uploads') store.files.remove('uploads', job.id);
  }
}

export function toRemotePath(company: CompanyRecord, place: readonly string[]): string {
  const folder = nameCloudFolder(company.cloud.settings.companyFolderName, company.name);
  return [folder, ...place].map(toFileName).join('/');
}

/** What the provider asks for. Each of them, and each way to sign in there, has secrets of its own. */
export function describeCredentials({
  provider,
  configJson,
}: Pick<CloudSettings, 'provider' | 'configJson'>): {
  readonly key: string;
  readonly members: readonly string[];
} {
  if (provider === 'WEBDAV') return { key: provider, members: ['webdavPassword'] };
  if (provider === 'ONEDRIVE') return { key: provider, members: ['clientSecret', 'refreshToken'] };
  if (provider !== 'GOOGLE_DRIVE') return { key: provider, members: [] };
  return configJson.authMode === GoogleAuthMode.enum.SERVICE_ACCOUNT
    ? { key: 'GOOGLE_DRIVE SERVICE_ACCOUNT', members: ['serviceAccountJson'] }
    : { key: 'GOOGLE_DRIVE OAUTH2', members: ['clientSecret', 'refreshToken'] };
}

/** No provider is reached from here: the server plays its part too. */
export function findFault({ settings, credentials }: CloudRecord): CloudFault | null {
  if (settings.provider === 'NONE') return 'NO_PROVIDER';
  if (!settings.enabled) return 'SWITCHED_OFF';
  const { key, members } = describeCredentials(settings);
  const stored = members.map((member) => credentials.get(key)?.[member]);
  if (stored.includes(undefined)) return 'CREDENTIALS_MISSING';
  return stored.includes('WRONG') ? 'CREDENTIALS_REFUSED' : null;
}

function writeFile(
  store: Store,
  company: CompanyRecord,
  remotePath: string,
  parts: readonly Uint8Array[],
): CloudFault | null {
  try {
    store.cloudFiles.writeParts(company.id, remotePath, parts);
    return null;
  } catch (error) {
    console.error(error);
    return 'NOT_STORED';
  }
}
