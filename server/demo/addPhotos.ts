/*
 * Stores pictures from the demo folder as photos of a cabinet, a closure and a POP. Each goes
 * through `add`, which derives the metadata from the bytes, records the photo in the project and
 * then writes the file. The three objects must exist with their checklists before this runs.
 */
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { PhotoMetadata, PhotoScope } from '../../src/core/contracts/photos.ts';
import { readImageSize } from '../../src/core/contracts/readImageSize.ts';
import type { Change } from '../Change.ts';
import { addPhoto } from '../changes/changePhoto.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { Demo } from './Demo.ts';

/**
 * Names the JPEG in the `photos` folder beside this module.
 */
type Picture = 'cabinet' | 'closure' | 'rack';

/** Adds two pages of photos at KVz 1, by both crews. One photo has a location, and another not even a time. */
export function addPhotos({ site, files, by, crew1, crew2 }: Demo): void {
  const kvz1 = findDemoRecord(site.kvz, 'number', 'KVz 1');
  const muffe1 = findDemoRecord(site.muffen, 'designation', 'M1');
  const pop1 = findDemoRecord(site.pops, 'designation', 'PoP Aue');
  const add = (
    picture: Picture,
    object: WorkPoint,
    scope: PhotoScope,
    change: Change,
    fields: Partial<PhotoMetadata> = {},
  ) => {
    const bytes = readFileSync(new URL(`photos/${picture}.jpg`, import.meta.url));
    // `fields` is spread last, so a caller can replace derived values, such as the capture time,
    // which otherwise equals the time of the change.
    const metadata: PhotoMetadata = {
      ...describe(bytes),
      taskId: object.id,
      scope,
      capturedAt: change.at,
      ...fields,
    };
    const photo = { id: change.newId(), metadata, bytes, storageProvider: 'LOCAL_SERVER' } as const;
    // The file is written under the id of the record that `addPhoto` returns, so the two stay
    // matched.
    files.write(site.id, addPhoto(site, object, change, photo).id, bytes);
  };

  const atKvz = { kind: 'Kvz', id: kvz1.id } as const;
  const general = { type: 'GENERAL' } as const;
  add('cabinet', atKvz, general, by(crew2, 9), { timeSource: 'GALLERY', capturedAt: null });
  // Going through the checklist twice gives each item two photos.
  for (const [index, { id: itemId, code }] of [...kvz1.checklist, ...kvz1.checklist].entries()) {
    // Crews alternate, and a quarter of a day lies between photos: index 0 is 8 days old, index 4
    // is 7 and index 11 is 5.25.
    const change = by(index % 2 === 0 ? crew1 : crew2, 8 - index / 4);
    const comment = index === 3 ? 'Kassetten 1 bis 5 bestückt.' : '';
    // Index 11 is reached only if the checklist has at least six items, so the photo with a
    // location depends on its length.
    add('cabinet', atKvz, { type: 'KVZ_CHECKLIST', itemId, code }, change, {
      comment,
      gps: index === 11 ? fixAt(change.at, kvz1) : null,
    });
  }
  const enclosure = found(muffe1.checklist[0]);
  add(
    'closure',
    { kind: 'Muffe', id: muffe1.id },
    { type: 'MUFFE_CHECKLIST', itemId: enclosure.id, code: enclosure.code },
    by(crew1, 7),
  );
  add('rack', { kind: 'Pop', id: pop1.id }, { type: 'POP_INSTALLATION' }, by(crew2, 6));
}

/**
 * Size, dimensions and hash come from the actual bytes, so they agree with the stored file.
 */
function describe(bytes: Buffer) {
  return {
    ...readImageSize(bytes),
    byteSize: bytes.length,
    sha256: createHash('sha256').update(bytes).digest('hex'),
    comment: '',
    timeSource: 'CAMERA',
    gps: null,
    watermarkVersion: 0,
  } as const;
}

function fixAt(
  measuredAt: string,
  { latitude, longitude }: { readonly latitude: number | null; readonly longitude: number | null },
): PhotoMetadata['gps'] {
  // A cabinet with just one coordinate gets no location at all.
  if (latitude === null || longitude === null) return null;
  return { latitude, longitude, accuracy: 6, measuredAt, source: 'GEOLOCATION_API' };
}
