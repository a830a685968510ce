import { DEFAULT_PHOTO_CAPTION } from '../../src/core/contracts/photos.ts';
import type { PhotoContext, ServerPhoto } from '../../src/core/contracts/workPhotos.ts';
import { CREW } from '../../src/offline/testing/createTestServer.ts';
import { drawCabinet } from './drawCabinet.ts';

export const target = {
  projectId: '22222222-2222-4222-8222-222222222222',
  objectId: '33333333-3333-4333-8333-333333333333',
  kind: 'Kvz',
} as const;

const itemId = '44444444-4444-4444-8444-444444444444';
export const context: PhotoContext = {
  label: '12A07 · Lindenallee 14',
  scopes: [
    { scope: { type: 'GENERAL' } },
    { scope: { type: 'KVZ_CHECKLIST', itemId, code: 'CABLE' } },
    { scope: { type: 'KVZ_CHECKLIST', itemId, code: 'END_CAPS' } },
  ],
};

const photos = Array.from({ length: 14 }, (_, index): ServerPhoto => {
  const isOwn = index % 2 === 0;
  const hours = String(7 + (index % 10)).padStart(2, '0');
  return {
    id: `55555555-5555-4555-8555-5555555555${String(10 + index)}`,
    version: 0,
    scope: context.scopes[index % 3]?.scope ?? { type: 'GENERAL' },
    author: { name: isOwn ? CREW.name : 'Олег Марченко' },
    authorId: isOwn ? CREW.id : target.objectId,
    capturedAt: index === 3 ? null : `2026-03-0${1 + (index % 9)}T${hours}:12:00.000Z`,
    uploadedAt: '2026-03-10T16:20:00.000Z',
    storageProvider: index % 4 === 0 ? 'GOOGLE_DRIVE' : 'LOCAL_SERVER',
    comment: index % 5 === 0 ? 'Endkappen gesetzt, Rohr 3 noch offen' : '',
    gps: index % 2 === 0 ? { latitude: 52.520008, longitude: 13.404954, accuracy: 8 } : null,
  };
});

/** Answers what the photo section asks for; nothing leaves the page. */
export function installFakeServer(): void {
  window.fetch = async (input) => Response.json(answer(new URL(String(input), window.location.href)));
  // The browser loads images past `fetch`.
  document.addEventListener('error', ({ target: image }) => void showPicture(image), true);
}

function answer({ pathname, searchParams }: URL): unknown {
  if (pathname.endsWith('/photos/settings')) {
    return { caption: { ...DEFAULT_PHOTO_CAPTION, company: 'Glasfaser Nord GmbH', revision: 1 } };
  }
  if (pathname.includes('/context/')) return context;
  const page = Number(searchParams.get('page'));
  const items = photos.slice(12 * (page - 1), 12 * page);
  return { items, total: photos.length, page, pageSize: 12 };
}

async function showPicture(image: EventTarget | null): Promise<void> {
  if (!(image instanceof HTMLImageElement)) return;
  const number = photos.findIndex(({ id }) => image.src.includes(id));
  if (number >= 0) image.src = URL.createObjectURL(await drawCabinet(number));
}
