/*
 * Runs the two ways of setting an object's coordinates, the GPS button and the typed form, in a
 * real browser against a simulated server. The callback given to `renderWithServer` answers the
 * requests, `sent` holds what was sent, and `show` renders again with newer props, as when fresh
 * data arrives. The tests centre on conflicts: which version a save carries, what happens to typed
 * text after a refusal or a lost answer, and when nothing may be sent.
 */
import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { MapObject } from '../../core/contracts/mapModel.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { GpsCoordinateButton } from './GpsCoordinateButton.tsx';
import { ManualCoordinatesForm } from './ManualCoordinatesForm.tsx';

const button = (name: string) => page.getByRole('button', { name });
/**
 * A function, since the body of a `Response` can be read only once and each refusal therefore
 * needs a new one.
 */
const stale = () => Response.json({ code: 'STALE_WRITE' }, { status: 409 });

it('saves the device’s position only after a confirmation, and retries a refused save with the current version', async () => {
  const locate = vi.spyOn(navigator.geolocation, 'getCurrentPosition');
  // The position has more digits than are saved, and its accuracy is unknown. The dialog must show
  // six decimals, and `NaN` as 0 m.
  const coords = { latitude: 52.51234567, longitude: 13.4, accuracy: Number.NaN } as GeolocationCoordinates;
  const onSaved = vi.fn();
  const buttonOver = (version: number) => (
    <GpsCoordinateButton
      {...{ projectId: 'p', objectId: 's', label: 'S1', version, onSaved }}
      kind="Schacht"
    />
  );
  // Answers are used up in order: the first save is refused, the second succeeds.
  const answers = [stale(), {}];
  const { sent, show } = renderWithServer(buttonOver(4), () => answers.shift());

  // Applies to the first click only. Code 1 means that the user has denied the permission.
  locate.mockImplementationOnce((_found, refuse) => refuse?.({ code: 1 } as GeolocationPositionError));
  await button('Mit meinem GPS präzisieren').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('GPS-Koordinaten konnten nicht');

  locate.mockImplementation((found) => found({ coords, timestamp: 0 } as GeolocationPosition));
  await button('Mit meinem GPS präzisieren').click();
  const dialog = page.getByRole('dialog');
  await expect.element(dialog).toHaveTextContent('S1: Breite 52.512346, Länge 13.400000 (Genauigkeit ±0 m)');
  await button('Abbrechen').click();
  // Neither the failed attempt nor the cancelled dialog may have sent anything.
  expect(sent).toEqual([]);

  await button('Mit meinem GPS präzisieren').click();
  await button('Bestätigen').click();
  await expect.element(dialog.getByRole('alert')).toHaveTextContent('inzwischen geändert');
  // The newer version arrives while the dialog is still open. The second confirmation must pick it
  // up instead of repeating version 4, which would be refused again.
  show(buttonOver(5));
  await button('Bestätigen').click();
  await expect.element(page.getByRole('status')).toHaveTextContent('GPS-Koordinaten gespeichert.');
  expect(onSaved).toHaveBeenCalledOnce();
  const to = 'PATCH /api/projects/p/map/coordinates/Schacht/s';
  // The rounded latitude is sent, so the user has confirmed exactly what is saved.
  const body = { latitude: 52.512346, longitude: 13.4, source: 'GPS' };
  expect(sent).toEqual([
    { to, body: { ...body, version: 4 } },
    { to, body: { ...body, version: 5 } },
  ]);
});

// Covers the limits of the range, both decimal separators, and two blank fields, which remove the
// coordinates. Half a pair, a value just beyond 90 and a number with two commas must be rejected
// with a message.
it.each([
  ['90', '-180', { latitude: 90, longitude: -180 }],
  ['52,5', '13.4', { latitude: 52.5, longitude: 13.4 }],
  ['', ' ', { latitude: null, longitude: null }],
  ['52,5', '', 'Breitengrad und Längengrad nur zusammen angeben.'],
  ['90,000001', '13', 'Bitte prüfen Sie Ihre Eingaben.'],
  ['52,5,1', '13', 'Bitte prüfen Sie Ihre Eingaben.'],
])('sends typed coordinates unless they are invalid: %j, %j', async (latitude, longitude, expected) => {
  const onClose = vi.fn();
  const { sent } = renderWithServer(formOf(closure, onClose), () => ({}));
  await page.getByLabelText('Breitengrad').fill(latitude);
  await page.getByLabelText('Längengrad').fill(longitude);
  const save = button('Speichern').element() as HTMLButtonElement;
  save.click();
  // An object stands for the coordinates that must be sent, a string for the message that must
  // appear instead. Waiting for the form to close ensures that the request has been made before it
  // is compared.
  if (typeof expected === 'object') {
    await expect.poll(() => onClose.mock.calls.length).toBe(1);
    expect(sent.map(({ body }) => body)).toEqual([{ ...expected, source: 'MANUAL', version: 3 }]);
  } else {
    await expect.element(page.getByText(expected).first()).toBeVisible();
    expect(sent).toEqual([]);
  }
});

it('never overwrites newer coordinates that the user hasn’t seen, and clears those of a closure at its manhole', async () => {
  const answers = [stale(), {}];
  const { sent, show } = renderWithServer(formOf(closure), () => answers.shift());
  await page.getByLabelText('Breitengrad').fill('52,6');
  // Newer data arrives while the user is typing. The save must still carry version 3, which the
  // user has seen. With version 4, the server would accept it and the new longitude 9 would be
  // lost unnoticed.
  show(formOf({ ...closure, longitude: 9, version: 4 }));
  await button('Speichern').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('inzwischen geändert');
  await expect.element(page.getByLabelText('Breitengrad')).toHaveValue('52,6');
  await button('Aktuelle Daten laden').click();
  // The longitude isn't replaced by the newer one, since it belongs to the typed latitude.
  await expect.element(page.getByLabelText('Längengrad')).toHaveValue('13,4');
  await expect.element(page.getByLabelText('Breitengrad')).toHaveValue('52,6');
  // After loading the current data, the form works with version 4, so the reset is no longer
  // refused.
  await button('Koordinaten zurücksetzen').click();
  // The path names the manhole `s`, not the closure `m`, since the coordinates belong to the
  // manhole.
  const to = 'PATCH /api/projects/p/map/coordinates/Schacht/s';
  const typed = { latitude: 52.6, longitude: 13.4, source: 'MANUAL', version: 3 };
  const cleared = { latitude: null, longitude: null, source: 'MANUAL', version: 4 };
  await expect
    .poll(() => sent)
    .toEqual([
      { to, body: typed },
      { to, body: cleared },
    ]);
});

it('forgets typed coordinates once the user has reset the object’s coordinates', async () => {
  const onClose = vi.fn();
  const inStore = (form: ReactNode) => <DraftStoreProvider>{form}</DraftStoreProvider>;
  const { show } = renderWithServer(inStore(formOf(closure, onClose)), () => ({}));
  await page.getByLabelText('Breitengrad').fill('52,6');
  await button('Koordinaten zurücksetzen').click();
  await expect.poll(() => onClose).toHaveBeenCalledOnce();
  // Removes the form but keeps the provider mounted, so a draft left in the store would reappear
  // when the form is shown again.
  show(inStore(null));
  show(inStore(formOf({ ...closure, latitude: null, longitude: null, version: 4 })));
  await expect.element(page.getByLabelText('Breitengrad')).toHaveValue('');
});

it('keeps coordinates typed after a reset whose answer was lost, even when the form is opened again', async () => {
  const onClose = vi.fn();
  const inStore = (form: ReactNode) => <DraftStoreProvider>{form}</DraftStoreProvider>;
  let isReset = false;
  let isAway = false;
  const nowhere = { ...closure, latitude: null, longitude: null, version: 4 };
  const { sent, show } = renderWithServer(inStore(formOf(closure, onClose)), (to) => {
    // The flags are set before the next check, so the PATCH itself fails too: the server has
    // stored the reset, but its answer is lost.
    if (to.startsWith('PATCH')) isReset = isAway = true;
    if (isAway) throw new TypeError('Failed to fetch');
    // Once the connection is back, a read shows the coordinates as removed, which reveals that the
    // reset had succeeded.
    return isReset ? { latitude: null, longitude: null } : closure;
  });
  await button('Koordinaten zurücksetzen').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await page.getByLabelText('Breitengrad').fill('52,6');
  await page.getByLabelText('Längengrad').fill('13,5');
  isAway = false;
  // Tells the page that the connection is back. The alert must then go away without a second
  // PATCH.
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(page.getByLabelText('Breitengrad')).toHaveValue('52,6');
  // The form must stay open, since the user has typed new coordinates after the reset.
  expect(onClose).not.toHaveBeenCalled();
  expect(sent).toHaveLength(1);
  show(inStore(null));
  show(inStore(formOf(nowhere, onClose)));
  await expect.element(page.getByLabelText('Breitengrad')).toHaveValue('52,6');
});

/**
 * Can be declared after the tests, since they read it only when they run, after the whole module
 * has been evaluated. Its own id differs from `coordTargetId`, so a request for the wrong record
 * would be noticed.
 */
const closure: MapObject = {
  id: 'm',
  kind: 'Muffe',
  coordKind: 'Schacht',
  coordTargetId: 's',
  label: 'M1',
  designation: 'M1',
  address: 'Auenstraße 4',
  latitude: 52.5,
  longitude: 13.4,
  status: 'NOT_STARTED',
  version: 3,
  schachtVersion: 3,
  comments: [],
};

function formOf(item: MapObject, onClose = () => {}) {
  return <ManualCoordinatesForm projectId="p" item={item} onClose={onClose} />;
}
