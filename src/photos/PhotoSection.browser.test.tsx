import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { canonicalJson } from '../core/contracts/canonicalJson.ts';
import { writePhotoExif } from '../core/contracts/photoExif.ts';
import { DEFAULT_PHOTO_CAPTION, type PhotoMetadata } from '../core/contracts/photos.ts';
import type { ServerPhoto } from '../core/contracts/workPhotos.ts';
import type { OfflineLayer, OperationPatch, PreparedPhoto } from '../offline/offlineTypes.ts';
import { CREW } from '../offline/testing/createTestServer.ts';
import { testId, testObject, testPackage } from '../offline/testing/workFixtures.ts';
import { PhotoQuickAdd } from './PhotoQuickAdd.tsx';
import type { OfflinePhotoContext } from './packagePhotoContext.ts';
import { drawPicture } from './pictureFixtures.ts';
import { readBlobBytes } from './readBlobBytes.ts';
import { cableScope, renderPhotoSection, target } from './renderPhotoSection.tsx';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const save = button('Foto sicher speichern');
const comment = page.getByLabelText('Kommentar (optional)');

const withoutCable: OfflinePhotoContext = {
  label: 'KVz',
  scopes: [{ scope: { type: 'GENERAL' } }, { scope: { type: 'POP_INSTALLATION' } }],
};
const withCable = { ...withoutCable, scopes: [...withoutCable.scopes, { scope: cableScope }] };

describe('a photo taken with the button beside a checklist item', () => {
  const beside = <PhotoQuickAdd {...target} type="KVZ_CHECKLIST" code="CABLE" />;

  test('opens the hidden photo section, and is queued with the scope of its item', async () => {
    const { layer } = await renderPhotoSection({ hiddenUntilPhotoAdd: true, defaultExpanded: false }, beside);
    await expect.element(page.getByRole('heading', { name: 'Fotos' })).not.toBeInTheDocument();
    await pick('camera');
    await expect.element(page.getByRole('img', { name: 'Ausgewähltes Foto' })).toBeVisible();
    await expect.element(page.getByLabelText('Zugehörige Arbeit')).not.toBeInTheDocument();
    await userEvent.fill(comment, 'sitzt');
    await userEvent.click(save);

    await expect.element(page.getByText('Lokal gespeichert · wartet auf Übertragung')).toBeVisible();
    await expect.element(comment).not.toBeInTheDocument();
    await expect.element(button('Foto hinzufügen')).toHaveFocus();
    const [upload] = await uploadsOf(layer);
    expect(upload).toMatchObject({ scope: cableScope, timeSource: 'CAMERA', comment: 'sitzt' });
  });

  test('is only replaced by another photo once the user agrees', async () => {
    await renderPhotoSection({}, beside);
    await pick('camera');
    await userEvent.fill(comment, 'erstes');
    await pick('gallery');
    await userEvent.click(button('Weiter bearbeiten'));
    await expect.element(comment).toHaveValue('erstes');

    await userEvent.click(button('Fotos ausblenden'));
    await userEvent.click(button('Änderungen verwerfen'));
    await expect.element(button('Fotos anzeigen / hinzufügen')).toBeVisible();
    await userEvent.click(button('Fotos anzeigen / hinzufügen'));
    await expect.element(comment).not.toBeInTheDocument();
  });

  test('makes way for a photo taken during its save, but only once it is saved or discarded', async () => {
    const { layer } = await renderPhotoSection({}, beside);
    const { enqueueWithLease } = layer;
    const [first, second] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
    vi.spyOn(layer, 'enqueueWithLease')
      .mockImplementationOnce((photo) => first.promise.then(() => enqueueWithLease(photo)))
      .mockImplementationOnce(() => second.promise.then(() => Promise.reject(new Error('OFFLINE_QUOTA'))));
    const saving = button('Wird lokal gespeichert …');

    await pick('camera');
    await userEvent.fill(comment, 'erstes');
    await userEvent.click(save);
    await expect.element(saving).toBeVisible();
    await pick('gallery');
    await expect.element(comment).toHaveValue('erstes');
    first.resolve();
    await expect.element(page.getByText('Das Original bleibt')).toBeVisible();
    expect(await uploadsOf(layer)).toMatchObject([{ comment: 'erstes' }]);

    await userEvent.fill(comment, 'zweites');
    await userEvent.click(save);
    await expect.element(saving).toBeVisible();
    await pick('camera');
    second.resolve();
    await expect.element(page.getByText('Nicht genügend lokaler Speicherplatz')).toBeVisible();
    await expect.element(comment).toHaveValue('zweites');
    await userEvent.click(button('Abbrechen'));
    await expect.element(page.getByText('Eine optimierte Kopie')).toBeVisible();
    await expect.element(comment).toHaveValue('');
  });

  test('can’t be saved if the work data lack the item', async () => {
    await renderPhotoSection({ offlineContext: withoutCable }, beside);
    await pick('camera');
    await expect.element(page.getByText('Arbeitsdaten zunächst')).toBeVisible();
    await expect.element(save).not.toBeInTheDocument();
  });

  test('can still be saved if the item disappears from the work data', async () => {
    const { layer, show } = await renderPhotoSection({ offlineContext: withCable }, beside);
    await pick('camera');
    await expect.element(save).toBeVisible();
    show({ offlineContext: withoutCable });
    await userEvent.fill(comment, 'sitzt');
    await userEvent.click(save);
    await expect.poll(() => uploadsOf(layer)).toMatchObject([{ scope: cableScope, comment: 'sitzt' }]);
  });

  test('can be saved if its splice disappeared while the camera was open', async () => {
    const scope = { type: 'SPLICE', assignmentId: testId('splice'), planId: testId('plan') } as const;
    const splice = <PhotoQuickAdd {...target} scope={scope} />;
    const { layer } = await renderPhotoSection({ offlineContext: withoutCable }, splice);
    await pick('camera');
    await userEvent.click(save);
    await expect.poll(() => uploadsOf(layer)).toMatchObject([{ scope }]);
  });
});

test('shows the chosen work until the photo is saved, even if it disappears from the work data', async () => {
  const { layer, show } = await renderPhotoSection({ offlineContext: withCable });
  await userEvent.click(button('Foto hinzufügen'));
  await pick('gallery');
  const work = page.getByLabelText('Zugehörige Arbeit');
  await userEvent.selectOptions(work, canonicalJson(cableScope));
  show({ offlineContext: withoutCable });
  const offered = page.getByLabelText('Nach Arbeit filtern').getByRole('option');
  await expect.poll(() => offered.elements()).toHaveLength(1 + withoutCable.scopes.length);
  await expect.element(work).toHaveValue(canonicalJson(cableScope));
  await userEvent.click(save);
  await expect.poll(() => uploadsOf(layer)).toMatchObject([{ scope: cableScope }]);
});

test('shows all photos again if the work that they are filtered by disappears', async () => {
  const { show } = await renderPhotoSection({ offlineContext: withCable });
  const filter = page.getByLabelText('Nach Arbeit filtern');
  await userEvent.selectOptions(filter, canonicalJson(cableScope));
  await expect.element(page.getByText('Keine Ergebnisse gefunden.')).toBeVisible();
  show({ offlineContext: withoutCable });
  await expect.element(page.getByText('Keine Ergebnisse gefunden.')).not.toBeInTheDocument();
});

test('sends the same photo again on a retry, but a new one after a change', async () => {
  const { layer } = await renderPhotoSection();
  const sent: PreparedPhoto[] = [];
  const enqueue = vi.spyOn(layer, 'enqueueWithLease').mockImplementation(async (photo) => {
    sent.push(photo);
    throw new Error('OFFLINE_QUOTA');
  });
  await userEvent.click(button('Foto hinzufügen'));
  await pick('camera');
  const failed = page.getByText('Nicht genügend lokaler Speicherplatz');
  for (const text of ['a', 'a', 'b']) {
    await userEvent.fill(comment, text);
    await userEvent.click(save);
    await expect.poll(() => enqueue).toHaveBeenCalledTimes(sent.length);
    await expect.element(failed).toBeVisible();
    await expect.element(save).toBeEnabled();
  }
  const [first, second, third] = sent.map(({ wire }) => wire.operationId);
  expect(second).toBe(first);
  expect(third).not.toBe(first);
});

test('keeps a photo that was begun with the device’s data while the server’s data are refetched', async () => {
  const stored = testPackage([[testObject('kvz1'), {}]]);
  const { answers } = await renderPhotoSection({ defaultExpanded: false }, undefined, [stored]);
  answers.gateway = 503;
  await userEvent.click(button('Fotos anzeigen / hinzufügen'));
  await userEvent.click(button('Foto hinzufügen'));
  await pick('camera');
  await userEvent.fill(comment, 'sitzt');

  vi.spyOn(window, 'fetch').mockReturnValue(new Promise(() => {}));
  await userEvent.click(button('Erneut versuchen'));
  await expect.element(button('Erneut versuchen')).not.toBeInTheDocument();
  await expect.element(comment).toHaveValue('sitzt');
});

test('shows the position and the caption that the photo will have', async () => {
  const position = { coords: { latitude: 52.5, longitude: 13.4, accuracy: 9 }, timestamp: Date.now() };
  const locate = vi.spyOn(navigator.geolocation, 'getCurrentPosition');
  await renderPhotoSection();
  await userEvent.click(button('Foto hinzufügen'));
  await pick('camera');
  const getPosition = button('Standort zu diesem Foto hinzufügen');
  const caption = page.getByRole('figure');

  locate.mockImplementationOnce((_found, refuse) => refuse?.({ code: 1 } as GeolocationPositionError));
  await userEvent.click(getPosition);
  await expect.element(page.getByText('Ohne Standort kann das Foto')).toBeVisible();
  await expect.element(caption).toHaveTextContent('Standort nicht verfügbar');

  locate.mockImplementationOnce((found) => found(position as GeolocationPosition));
  await userEvent.click(getPosition);
  await expect.element(caption).toHaveTextContent('KVz 12A07');
  await expect.element(caption).toHaveTextContent('52.500000, 13.400000GPS ±9 m');
  await expect.element(page.getByText('Ohne Standort kann das Foto')).not.toBeInTheDocument();
});

test.each([
  ['keeps its own time if the browser opens a file dialog instead of the camera', false, true, '3.2.2026'],
  ['keeps the date of its file if it has no other', false, false, '6.5.2026'],
  ['counts as taken now if it comes from a camera', true, true, new Date().toLocaleDateString('de-DE')],
])('an older picture %s', async (_, hasCamera, hasExif, date) => {
  const { prototype } = HTMLInputElement;
  if (hasCamera) Object.defineProperty(prototype, 'capture', { configurable: true, value: '' });
  onTestFinished(() => void Reflect.deleteProperty(prototype, 'capture'));
  const drawn = await readBlobBytes(await drawPicture(800, 600));
  const picture = hasExif ? writePhotoExif(drawn, '2026-02-03T10:00:00.000Z') : drawn;
  // Renames the tag of the UTC offset, which many cameras don't write.
  if (hasExif) picture[66] = 0;

  const { layer } = await renderPhotoSection();
  await userEvent.click(button('Foto hinzufügen'));
  await pick(
    'camera',
    new File([picture], 'photo.jpg', { lastModified: Date.parse('2026-05-06T12:00:00Z') }),
  );
  await expect.element(page.getByRole('figure')).toHaveTextContent(date);
  expect(page.getByText('Zeitpunkt des Hinzufügens').elements()).toHaveLength(hasCamera ? 1 : 0);
  await userEvent.click(save);
  await expect.element(comment).not.toBeInTheDocument();
  const [upload] = await uploadsOf(layer);
  expect(upload).toMatchObject({ timeSource: 'CAMERA', watermarkVersion: 1 });
  const { capturedAt } = upload as PhotoMetadata;
  expect(new Date(capturedAt ?? 0).toLocaleDateString('de-DE')).toBe(date);
});

test('remembers the chosen work of each object if the user switches between the ends of a cable', async () => {
  const pageId = testId('cable');
  const { layer, show } = await renderPhotoSection({ pageId });
  const work = page.getByLabelText('Zugehörige Arbeit');
  await userEvent.click(button('Foto hinzufügen'));
  await pick('camera');
  await work.selectOptions(canonicalJson(cableScope));
  show({ pageId, objectId: testId('kvz2') });
  await expect.element(work).toHaveValue(canonicalJson({ type: 'GENERAL' }));
  await userEvent.fill(comment, 'sitzt');
  show({ pageId });
  await expect.element(work).toHaveValue(canonicalJson(cableScope));
  await userEvent.click(save);
  await expect.element(comment).not.toBeInTheDocument();
  expect(await uploadsOf(layer)).toMatchObject([{ scope: cableScope, comment: 'sitzt' }]);
});

test('keeps the next photo after one was discarded on a page that stays', async () => {
  const { router, show } = await renderPhotoSection();
  await router.navigate('?page=2');
  await userEvent.click(button('Foto hinzufügen'));
  await pick('camera');
  await userEvent.fill(comment, 'verwackelt');
  void router.navigate(-1);
  await userEvent.click(button('Änderungen verwerfen'));
  await expect.element(comment).not.toBeInTheDocument();

  await userEvent.click(button('Foto hinzufügen'));
  await pick('camera');
  await userEvent.fill(comment, 'sitzt');
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false);
  show({ pageId: testId('kvz2') });
  await expect.element(comment).not.toBeInTheDocument();
  show({});
  await expect.element(comment).toHaveValue('sitzt');
});

test('uses the company’s current caption for each new photo', async () => {
  const { layer } = await renderPhotoSection();
  const settings = vi.spyOn(layer, 'fetchPhotoSettings');
  for (const [revision, company] of ['Musterbau', 'Musterbau Nord'].entries()) {
    settings.mockResolvedValue({ caption: { ...DEFAULT_PHOTO_CAPTION, company, revision: revision + 1 } });
    await userEvent.click(button('Foto hinzufügen'));
    await pick('camera');
    await expect.element(page.getByText(company, { exact: true })).toBeVisible();
    await userEvent.click(button('Abbrechen'));
  }
});

describe('the photo gallery', () => {
  const cards = page.getByRole('listitem');

  test('shows each photo once, those still on the device first', async () => {
    const { layer, answers, queryClient } = await renderPhotoSection();
    const uploadId = await takePhoto(layer);
    answers.photos = [serverPhoto('other')];
    await queryClient.invalidateQueries();
    await expect.element(cards.nth(1)).toHaveTextContent('Jonas Beck');
    await expect.element(cards.first()).toHaveTextContent('wartet auf Übertragung');
    answers.photos = [serverPhoto('own', { id: uploadId }), serverPhoto('other')];
    await queryClient.invalidateQueries();
    await expect.element(cards.first()).toHaveTextContent('Jonas Beck');
    expect(cards.elements()).toHaveLength(2);
  });

  test('shows a delivered photo that a full device has deleted from its queue', async () => {
    const { layer, answers } = await renderPhotoSection();
    const uploadId = await takePhoto(layer);
    await expect.element(cards.first()).toHaveTextContent('wartet auf Übertragung');
    answers.photos = [serverPhoto('own', { id: uploadId })];
    const appliedAt = '2026-01-01T00:00:00.000Z';
    await layer.confirmPhotoDelivery(uploadId, { applied: true, photoId: uploadId, appliedAt });
    await layer.purgeSyncedOperations();
    expect(await layer.listOperations()).toHaveLength(0);
    await expect.element(cards.first()).toHaveTextContent('Jonas Beck');
  });

  test('returns to the previous page when the current one has become empty', async () => {
    const { answers, queryClient } = await renderPhotoSection();
    answers.photos = Array.from({ length: 13 }, (_, index) => serverPhoto(`s${index}`));
    await queryClient.invalidateQueries();
    await userEvent.click(button('Weiter'));
    await expect.poll(() => cards.elements()).toHaveLength(1);
    answers.photos = answers.photos.slice(1);
    await queryClient.invalidateQueries();
    await expect.poll(() => cards.elements()).toHaveLength(12);
    await expect.element(button('Zurück')).not.toBeInTheDocument();
  });

  test('shows all photos of another object, whatever filter was chosen before', async () => {
    const { answers, show } = await renderPhotoSection();
    const filter = page.getByLabelText('Nach Arbeit filtern');
    await filter.selectOptions(canonicalJson(cableScope));
    await expect.element(page.getByText('Keine Ergebnisse gefunden')).toBeVisible();
    answers.photos = [serverPhoto('other')];
    show({ objectId: testId('kvz2') });
    await expect.element(cards.first()).toBeVisible();
    await expect.element(filter).toHaveValue('');
  });

  test('lets the user remove only their own photos, and marks a photo whose removal is queued', async () => {
    const { layer, answers, queryClient } = await renderPhotoSection();
    answers.photos = [
      serverPhoto('mine', { version: 3 }),
      serverPhoto('theirs', { authorId: testId('mate') }),
    ];
    await queryClient.invalidateQueries();
    await expect.element(cards.nth(1)).toBeVisible();
    const remove = button('Entfernen');
    expect(remove.elements()).toHaveLength(1);
    vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValue(true);
    await userEvent.click(remove);
    expect(await layer.listOperations()).toHaveLength(0);
    await userEvent.click(remove);
    await expect.element(cards.first()).toHaveTextContent('Entfernung wartet auf Bestätigung');
    const [removal] = await layer.listOperations();
    expect(removal?.wire).toMatchObject({ baseVersion: 3, payload: { photoId: testId('mine') } });
    await expect.element(remove).toBeDisabled();
  });

  test.each<[string, OperationPatch]>([
    ['never sent', {}],
    ['refused', { syncStatus: 'REJECTED', lastError: 'PHOTO_SCOPE_INVALID', retryCount: 1 }],
  ])('cancels the upload of a photo that was %s, and deletes its image', async (_name, state) => {
    const { layer } = await renderPhotoSection();
    const uploadId = await takePhoto(layer);
    await layer.patchOperation(uploadId, state);
    vi.spyOn(window, 'confirm').mockReturnValue(true);
    await userEvent.click(button('Übertragung abbrechen'));
    await expect.element(cards).not.toBeInTheDocument();
    expect(await layer.countPhotoBytes()).toBe(0);
    expect(await layer.listOperations()).toHaveLength(1);
  });

  test('cancels the upload of a photo while others are being delivered', async () => {
    const { layer } = await renderPhotoSection();
    await takePhoto(layer);
    const run = Promise.withResolvers<void>();
    const running = layer.withSyncLease(() => run.promise);
    vi.spyOn(window, 'confirm').mockReturnValue(true);
    await userEvent.click(button('Übertragung abbrechen'));
    await expect.element(cards).not.toBeInTheDocument();
    run.resolve();
    await running;
  });

  test('stays open if a gateway refuses the request, and offers a retry', async () => {
    const { answers } = await renderPhotoSection({ defaultExpanded: false });
    answers.gateway = 403;
    answers.photos = [serverPhoto('own')];
    await userEvent.click(button('Fotos anzeigen / hinzufügen'));
    await expect.element(button('Erneut versuchen')).toBeVisible();
    await expect.element(page.getByText('Kein Zugriff')).not.toBeInTheDocument();
    answers.gateway = undefined;
    await userEvent.click(button('Erneut versuchen'));
    await expect.element(cards.first()).toHaveTextContent('Jonas Beck');
    await expect.element(button('Foto hinzufügen')).toBeVisible();
  });

  test('closes when the vault is locked, along with the open photo and the form', async () => {
    const { layer } = await renderPhotoSection();
    await takePhoto(layer);
    await userEvent.click(button('Foto hinzufügen'));
    await userEvent.click(button('Foto öffnen'));
    const dialog = page.getByRole('dialog', { name: 'Foto öffnen' });
    await expect.element(dialog.getByRole('img')).toBeVisible();
    layer.lockVault();
    await expect.element(dialog).not.toBeInTheDocument();
    await expect.element(cards).not.toBeInTheDocument();
    await expect.element(save).not.toBeInTheDocument();
    await expect.element(page.getByText('Einmal online anmelden')).toBeVisible();
  });

  test('is hidden when the server denies access, until the server answers again', async () => {
    const { answers, queryClient, layer } = await renderPhotoSection();
    await layer.patchOperation(await takePhoto(layer), {
      syncStatus: 'REJECTED',
      lastError: 'OFFLINE_ACCESS_REVOKED',
    });
    await expect.element(cards.first()).toBeVisible();
    answers.photos = 403;
    await queryClient.invalidateQueries();
    await expect.element(page.getByText('Kein Zugriff')).toBeVisible();
    await expect.element(cards).not.toBeInTheDocument();
    answers.photos = [];
    await queryClient.invalidateQueries();
    await expect.element(cards.first()).toBeVisible();
  });
});

function serverPhoto(name: string, members: Partial<ServerPhoto> = {}): ServerPhoto {
  return {
    id: testId(name),
    version: 0,
    scope: cableScope,
    author: { name: 'Jonas Beck' },
    authorId: CREW.id,
    capturedAt: null,
    uploadedAt: '2026-03-01T09:00:00.000Z',
    storageProvider: 'LOCAL_SERVER',
    comment: '',
    gps: null,
    ...members,
  };
}

/** Queues a photo through the user interface and returns the id of its operation. */
async function takePhoto(layer: OfflineLayer): Promise<string> {
  await userEvent.click(button('Foto hinzufügen'));
  await pick('camera');
  await userEvent.click(save);
  await expect.element(comment).not.toBeInTheDocument();
  const [upload] = await layer.listOperations();
  return upload?.wire.operationId ?? '';
}

/** Selects a picture as if it came from the camera or the gallery. */
async function pick(source: 'camera' | 'gallery', picture?: File) {
  const selector = source === 'camera' ? 'input[capture]' : 'input[type=file]:not([capture])';
  await expect.poll(() => document.querySelector(selector)).not.toBeNull();
  const input = document.querySelector<HTMLInputElement>(selector);
  const files = new DataTransfer();
  files.items.add(picture ?? (await drawPicture(800, 600)));
  if (input) input.files = files.files;
  input?.dispatchEvent(new Event('change', { bubbles: true }));
}

async function uploadsOf(layer: OfflineLayer) {
  return (await layer.listOperations()).map(({ wire }) => wire.payload);
}
