/*
 * Walks through the company's projects that aren't deleted and uploads each photo that is neither
 * removed nor listed in uploadedPhotos. Each upload is a job that bringFile ends at once, and a
 * success adds the photo to uploadedPhotos, so a repeated run skips it. The provider is checked
 * first, so a refusal leaves the log untouched.
 */
import { setImmediate as nextTurn } from 'node:timers/promises';
import type { PhotoUploadResult } from '../../src/core/contracts/cloudStorage.ts';
import { CLOUD_FOLDERS } from '../../src/core/display/cloudFolder.ts';
import type { Creation } from '../Change.ts';
import { photoKey } from '../records/cloud.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';
import { nameProjectFolder } from './nameProjectFolder.ts';
import { photoPlace } from './photoPlace.ts';
import { requireProvider } from './provider.ts';
import { addJob, bringFile, dropJobs } from './uploadToCloud.ts';

/** Uploads all photos that aren't in the cloud yet. Other requests are handled between two photos. */
export async function uploadPhotos(
  store: Store,
  company: CompanyRecord,
  creation: Creation,
): Promise<PhotoUploadResult> {
  const { cloud } = company;
  requireProvider(cloud);
  // Every missing photo gets a new job below, which replaces its failed one.
  dropJobs(store, cloud, ({ kind, status }) => kind === 'PHOTO' && status !== 'SUCCEEDED');
  const result = { enqueued: 0, succeeded: 0, failed: 0 };
  // Both lists are copied, since requests between two photos may change the maps.
  for (const project of [...store.records.projects.values()]) {
    if (project.companyId !== company.id || project.deletedAt !== null) continue;
    const folder = nameProjectFolder(store, project);
    for (const photo of [...project.photos.values()]) {
      // This is checked right before each upload, so photos that another run has uploaded in the
      // meantime are skipped.
      if (photo.removedAt !== null || cloud.uploadedPhotos.has(photoKey(project.id, photo.id))) continue;
      const bytes = store.files.read(project.id, photo.id);
      if (bytes === undefined) continue;
      // The source points to the project's own file, which a retry reads again and which isn't
      // deleted after a success.
      const job = addJob(store, company, creation, {
        id: creation.newId(),
        kind: 'PHOTO',
        place: [CLOUD_FOLDERS.photos, folder, ...photoPlace(project, photo)],
        source: { folder: project.id, id: photo.id },
      });
      bringFile(store, company, job, bytes);
      result.enqueued += 1;
      // The job has already ended here, so succeeded and failed add up to enqueued.
      result[job.status === 'SUCCEEDED' ? 'succeeded' : 'failed'] += 1;
      await nextTurn();
    }
  }
  return result;
}
