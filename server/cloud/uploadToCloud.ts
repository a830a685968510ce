import type { CloudJob } from '../../src/core/contracts/cloudStorage.ts';
import { nameCloudFolder } from '../../src/core/display/cloudFolder.ts';
import type { Creation } from '../Change.ts';
import { type CloudFault, type CloudJobRecord, type CloudRecord, photoKey } from '../records/cloud.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';
import { findFault, requireProvider } from './provider.ts';
import { isKeptBackup, rotateBackups } from './rotateBackups.ts';
import { toFileName } from './toFileName.ts';

export interface CloudUpload {
  readonly kind: CloudJob['kind'];
  /** The path below the company's folder: folders, then the file name. */
  readonly place: readonly string[];
  readonly bytes: Buffer;
}

/** Folder among the stored files for failed uploads, which can be retried. */
const keptUploads = 'uploads';

// Maximum number of jobs in the log. The file of a failed upload is deleted together with its job.
const mostJobs = 1000;

/**
 * Uploads one file to the company's cloud, and replaces any file at the same place. The returned job has either
 * succeeded or failed.
 */
export function uploadToCloud(
  store: Store,
  company: CompanyRecord,
  creation: Creation,
  { kind, place, bytes }: CloudUpload,
): CloudJobRecord {
  requireProvider(company.cloud);
  // Retrying an earlier failed upload to the same place would overwrite this newer file.
  const isOlder = (job: CloudJobRecord) => job.place.join('/') === place.join('/');
  dropJobs(store, company.cloud, (job) => isOlder(job) && job.status !== 'SUCCEEDED');
  const id = creation.newId();
  const job = addJob(store, company, creation, { id, kind, place, source: { folder: keptUploads, id } });
  bringFile(store, company, job, bytes);
  if (job.status === 'FAILED') store.files.write(keptUploads, id, bytes);
  return job;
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
    const oldest = cloud.jobs.find((other) => !isKeptBackup(other) && other.status !== 'PROCESSING');
    if (oldest?.status === 'SUCCEEDED') cloud.forgottenUploads += 1;
    dropJobs(store, cloud, (candidate) => candidate === oldest);
  }
  return added;
}

/** Stores a job's file at the path that follows from the current settings. */
export function bringFile(store: Store, company: CompanyRecord, job: CloudJobRecord, bytes: Buffer): void {
  job.remotePath = toRemotePath(company, job.place);
  job.fileSizeBytes = bytes.length;
  endJob(store, company, job, findFault(company.cloud) ?? writeFile(store, company, job.remotePath, bytes));
}

export function endJob(
  store: Store,
  company: CompanyRecord,
  job: CloudJobRecord,
  fault: CloudFault | null,
): void {
  job.lastError = fault;
  job.status = fault === null ? 'SUCCEEDED' : 'FAILED';
  job.completedAt = store.now();
  if (fault === null) followUp(store, company, job);
}

function followUp(store: Store, { id, cloud }: CompanyRecord, { kind, source }: CloudJobRecord): void {
  if (kind === 'BACKUP') rotateBackups(store, id, cloud);
  if (kind === 'PHOTO' && source) cloud.uploadedPhotos.set(photoKey(source.folder, source.id), store.now());
  if (source?.folder === keptUploads) store.files.remove(source.folder, source.id);
}

export function dropJobs(
  store: Store,
  { jobs }: CloudRecord,
  isDropped: (job: CloudJobRecord) => boolean,
): void {
  for (const job of jobs.filter(isDropped)) {
    jobs.splice(jobs.indexOf(job), 1);
    if (job.source?.folder === keptUploads) store.files.remove(keptUploads, job.source.id);
  }
}

export function toRemotePath(company: CompanyRecord, place: readonly string[]): string {
  const folder = nameCloudFolder(company.cloud.settings.companyFolderName, company.name);
  return [folder, ...place].map(toFileName).join('/');
}

function writeFile(
  store: Store,
  company: CompanyRecord,
  remotePath: string,
  bytes: Buffer,
): CloudFault | null {
  try {
    store.cloudFiles.write(company.id, remotePath, bytes);
    return null;
  } catch (error) {
    console.error(error);
    return 'NOT_STORED';
  }
}
