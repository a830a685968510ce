import { REPORT_TIME_ZONE } from '../../src/core/display/berlinDay.ts';
import { CLOUD_FOLDERS, nameCloudFolder } from '../../src/core/display/cloudFolder.ts';
import type { Creation } from '../Change.ts';
import { found, Refusal } from '../Refusal.ts';
import type { CloudFault, CloudJobRecord } from '../records/cloud.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';
import { packCompany } from './packCompany.ts';
import { findFault, requireProvider } from './provider.ts';
import { addJob, bringFile, endJob, toRemotePath } from './uploadToCloud.ts';

/** Uploads all data of the company to its cloud, as one file. */
export async function backUp(
  store: Store,
  company: CompanyRecord,
  creation: Creation,
): Promise<CloudJobRecord> {
  requireProvider(company.cloud);
  const id = creation.newId();
  const place = findFreePlace(company);
  const job = addJob(store, company, creation, { id, kind: 'BACKUP', place, source: null });
  await bringBackup(store, company, job);
  return job;
}

/** Retries a failed upload with the current settings. A backup is created again from the current data. */
export async function retryJob(store: Store, company: CompanyRecord, jobId: string): Promise<CloudJobRecord> {
  requireProvider(company.cloud);
  const job = found(company.cloud.jobs.find(({ id }) => id === jobId));
  // Another user may have retried the upload already.
  if (job.status !== 'FAILED') throw new Refusal(409, 'STALE_WRITE');
  if (job.source === null) {
    job.place = findFreePlace(company);
    await bringBackup(store, company, job);
  } else {
    bringFile(store, company, job, found(store.files.read(job.source.folder, job.source.id)));
  }
  return job;
}

/** Ends backups that were running when the server stopped. They would otherwise stay in progress forever. */
export function endBrokenBackups(store: Store): void {
  for (const company of store.records.companies.values()) {
    for (const job of company.cloud.jobs) {
      if (job.kind !== 'BACKUP' || job.status !== 'PROCESSING') continue;
      store.cloudFiles.remove(company.id, job.remotePath);
      endJob(store, company, job, 'NOT_STORED');
    }
  }
}

async function bringBackup(store: Store, company: CompanyRecord, job: CloudJobRecord): Promise<void> {
  job.status = 'PROCESSING';
  job.remotePath = toRemotePath(company, job.place);
  endJob(store, company, job, findFault(company.cloud) ?? (await writeBackup(store, company, job)));
}

async function writeBackup(
  store: Store,
  company: CompanyRecord,
  job: CloudJobRecord,
): Promise<CloudFault | null> {
  try {
    job.fileSizeBytes = await store.cloudFiles.writeParts(company.id, job.remotePath, (write) =>
      packCompany(store, company, write),
    );
    return null;
  } catch (error) {
    console.error(error);
    return 'NOT_STORED';
  }
}

const clock = new Intl.DateTimeFormat('sv-SE', {
  timeZone: REPORT_TIME_ZONE,
  dateStyle: 'short',
  timeStyle: 'medium',
});

/** The names of backups contain the time in seconds. If a name is taken, the next free second is used. */
function findFreePlace(company: CompanyRecord): readonly string[] {
  const taken = new Set(company.cloud.jobs.map(({ remotePath }) => remotePath));
  let time = Date.now();
  while (taken.has(toRemotePath(company, backupPlace(company, time)))) time += 1000;
  return backupPlace(company, time);
}

export function backupPlace(company: CompanyRecord, time: number): readonly string[] {
  const folder = nameCloudFolder(company.cloud.settings.companyFolderName, company.name);
  const stamp = clock.format(time).replace(' ', '_').replaceAll(':', '');
  return [CLOUD_FOLDERS.backups, `Duderedi_${folder}_Backup_${stamp}.zip`];
}
