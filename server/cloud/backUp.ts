import { REPORT_TIME_ZONE } from '../../src/core/display/berlinDay.ts';
import { CLOUD_FOLDERS, nameCloudFolder } from '../../src/core/display/cloudFolder.ts';
import type { Creation } from '../Change.ts';
import { found, Refusal } from '../Refusal.ts';
import type { CloudJobRecord } from '../records/cloud.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';
import { packCompany } from './packCompany.ts';
import { findFault, requireProvider } from './provider.ts';
import { addJob, bringFile, toRemotePath } from './uploadToCloud.ts';

/** Brings everything that the company has to its cloud, as one file. */
export async function backUp(
  store: Store,
  company: CompanyRecord,
  creation: Creation,
): Promise<CloudJobRecord> {
  requireProvider(company.cloud);
  const parts = await pack(store, company);
  const job = addJob(store, company, creation, {
    id: creation.newId(),
    kind: 'BACKUP',
    place: findFreePlace(company),
    source: null,
  });
  bringFile(store, company, job, parts);
  return job;
}

/** Tries a failed upload again by today's settings; a backup holds what is there today. */
export async function retryJob(store: Store, company: CompanyRecord, jobId: string): Promise<CloudJobRecord> {
  const findFailed = () => {
    const job = found(company.cloud.jobs.find(({ id }) => id === jobId));
    if (job.status !== 'FAILED') throw new Refusal(409, 'STALE_WRITE');
    return job;
  };
  requireProvider(company.cloud);
  const { source } = findFailed();
  if (source !== null) {
    const job = findFailed();
    bringFile(store, company, job, [found(store.files.read(source.folder, source.id))]);
    return job;
  }
  const parts = await pack(store, company);
  // Somebody else may have been quicker.
  const job = findFailed();
  job.place = findFreePlace(company);
  bringFile(store, company, job, parts);
  return job;
}

/** Nothing is packed that can't be brought away. */
async function pack(store: Store, company: CompanyRecord): Promise<readonly Uint8Array[]> {
  return findFault(company.cloud) === null ? packCompany(store, company) : [];
}

const clock = new Intl.DateTimeFormat('sv-SE', {
  timeZone: REPORT_TIME_ZONE,
  dateStyle: 'short',
  timeStyle: 'medium',
});

/** Backups are told apart by their second: one that comes too soon takes the next. */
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
