import { formatBerlinDate } from '../../src/core/display/berlinDay.ts';
import type { PhotoRecord } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describePoint } from '../views/describePoint.ts';

const kindFolders = { Kvz: 'KVz', Muffe: 'Muffe', Pop: 'PoP' } as const;

/**
 * Folders for the object's kind and name, and a file name with the day. The id distinguishes photos of the same
 * day.
 */
export function photoPlace(project: ProjectRecord, photo: PhotoRecord): string[] {
  const { id, kind, objectId, capturedAt, uploadedAt, mime } = photo;
  const { label } = describePoint(project, { kind, id: objectId });
  const day = formatBerlinDate(capturedAt ?? uploadedAt);
  return [kindFolders[kind], label, `${day}_${id}.${mime === 'image/png' ? 'png' : 'jpg'}`];
}
