import type { CloudJobRecord, CloudRecord } from '../records/cloud.ts';
import type { Store } from '../Store.ts';

/** Removes the oldest backups if there are more than the company wants to keep. */
export function rotateBackups(store: Store, companyId: string, { settings, jobs }: CloudRecord): void {
  const { backupRetentionCount } = settings;
  if (backupRetentionCount === 0) return;
  const kept = jobs
    .filter(isKeptBackup)
    .sort((a, b) => (a.completedAt ?? '').localeCompare(b.completedAt ?? ''));
  for (const job of kept.slice(0, -backupRetentionCount)) {
    store.cloudFiles.remove(companyId, job.remotePath);
    job.prunedAt = store.now();
  }
}

/** Whether a backup is still stored in the cloud. */
export function isKeptBackup({ kind, status, prunedAt }: CloudJobRecord): boolean {
  return kind === 'BACKUP' && status === 'SUCCEEDED' && prunedAt === null;
}
