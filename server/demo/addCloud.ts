/*
 * Turns on a WebDAV cloud for the company and fills its job list with ended and open jobs. The
 * jobs go through one helper, which derives the completion time from the status and the remote
 * path from the place. The site's photos have to be there first, or the photo jobs are left out.
 */
import { formatBerlinDate } from '../../src/core/display/berlinDay.ts';
import { CLOUD_FOLDERS } from '../../src/core/display/cloudFolder.ts';
import type { Change } from '../Change.ts';
import { backupPlace } from '../cloud/backUp.ts';
import { photoPlace } from '../cloud/photoPlace.ts';
import { toRemotePath } from '../cloud/uploadToCloud.ts';
import type { CloudJobRecord } from '../records/cloud.ts';
import type { Demo } from './Demo.ts';

/** Sets up the company's cloud. One backup has failed with a wrong password, and two photos are still uploading. */
export function addCloud({ company, site, office, crew1, by }: Demo): void {
  const { cloud } = company;
  cloud.version = 3;
  cloud.settings = {
    ...cloud.settings,
    provider: 'WEBDAV',
    enabled: true,
    configJson: {
      webdavUrl: 'https://cloud.example.com/remote.php/dav/files/musterbau',
      webdavUsername: 'musterbau',
    },
  };
  cloud.credentials.set('WEBDAV', { webdavPassword: 'VALID' });
  cloud.lastTest = { at: by(office, 2).at, fault: null };

  // The job is spread last, so the sizes, errors and sources it brings replace the null defaults.
  // An ended job is completed at the moment it was created, while one that is pending or
  // processing has no completion time.
  const add = (
    { at, newId }: Change,
    job: Pick<CloudJobRecord, 'kind' | 'status' | 'place'> & Partial<CloudJobRecord>,
  ) => {
    const hasEnded = job.status === 'SUCCEEDED' || job.status === 'FAILED';
    cloud.jobs.push({
      id: newId(),
      createdAt: at,
      completedAt: hasEnded ? at : null,
      remotePath: toRemotePath(company, job.place),
      fileSizeBytes: null,
      lastError: null,
      prunedAt: null,
      source: null,
      ...job,
    });
  };

  // The backup's place is worked out from the time of its own change, so it agrees with
  // `createdAt`. Its file was pruned 28 days later, 10 days ago.
  const oldBackup = by(office, 38);
  add(oldBackup, {
    kind: 'BACKUP',
    status: 'SUCCEEDED',
    place: backupPlace(company, Date.parse(oldBackup.at)),
    fileSizeBytes: 48_300_000,
    prunedAt: by(office, 10).at,
  });
  const report = by(office, 6);
  const reportName = `Duderedi_${site.name}_Arbeitsbericht_${formatBerlinDate(report.at)}.xlsx`;
  add(report, {
    kind: 'REPORT',
    status: 'SUCCEEDED',
    place: [CLOUD_FOLDERS.reports, site.name, reportName],
    fileSizeBytes: 14_200,
  });
  const failedBackup = by(office, 3);
  add(failedBackup, {
    kind: 'BACKUP',
    status: 'FAILED',
    place: backupPlace(company, Date.parse(failedBackup.at)),
    lastError: 'CREDENTIALS_REFUSED',
  });
  // Takes the two photos added last, as a map keeps the order of insertion. With a single photo,
  // `first` is that photo and `second` is undefined, so one job is added.
  const [first, second] = [...site.photos.values()].slice(-2);
  for (const [photo, status] of [
    [first, 'PROCESSING'],
    [second, 'PENDING'],
  ] as const) {
    if (photo === undefined) continue;
    const place = [CLOUD_FOLDERS.photos, site.name, ...photoPlace(site, photo)];
    add(by(crew1, 0), { kind: 'PHOTO', status, place, source: { folder: site.id, id: photo.id } });
  }
}
