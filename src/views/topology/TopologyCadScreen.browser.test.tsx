/*
 * Checks which copy of a project's network the topology screen draws: the one the server sends or
 * the one stored on the device. Every test renders the screen with `screenOver`, which sets what
 * the device holds, and passes a function that answers requests by their path. `whole` and
 * `partly` give different texts, so a single visible text tells which copy is on screen. The last
 * tests keep `whole` on the device with `localOnly` set, and check selection and keyboard focus
 * instead.
 */
import { Route, Routes } from 'react-router';
import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { SnapshotData } from '../../core/contracts/offlinePackage.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { type OfflineData, OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { PROJECT_ID, testCable, testObject, testPackage } from '../../offline/testing/workFixtures.ts';
import '../../core/ui/tokens.css';
import { TopologyCadScreen } from './TopologyCadScreen.tsx';

const pop = testObject('PoP 1', { kind: 'Pop', address: 'Markt 1' });
/**
 * The focus test at the end fills in `uferweg` in lower case and expects this node, so no other
 * node may get the same street.
 */
const kvz = testObject('KVz 1', { address: 'Uferweg 3' });
const muffe = testObject('M1', { kind: 'Muffe' });
const cables = [testCable('HK 1', { popId: pop.id, muffeAId: muffe.id })];
const whole = testPackage(
  [
    [pop, {}],
    [muffe, {}],
    [kvz, { plannedCassettes: 4, installedCassettes: 0 }],
  ],
  { cables },
);
/** A stored package that contains only a part of the project. */
const partly = (data: SnapshotData = {}, members: Partial<StoredPackage> = {}) =>
  testPackage([[kvz, data]], {
    preparation: { totalObjects: 3, loadedObjects: 1, complete: false },
    ...members,
  });

/**
 * Only `whole` can lead to this text, because `partly` contains the KVz alone.
 */
const countsOfAll = page.getByText('PoP: 1 · Muffen: 1 · KVz: 1 · Kabel: 1');
const partNotice = page.getByText('Offline-Objekte: 1 von 3');
const button = (name: string | RegExp) => page.getByRole('button', { name });
const inspector = page.getByRole('region', { name: 'Knoteninspektor' });

it('keeps the fetched network when the connection is lost, even if the device has only a part of it', async () => {
  // The promise runs its callback at once, so `deliver` is already the real `resolve` when the
  // screen is rendered. The request stays open until the test calls it, which leaves time to see
  // the stored part first.
  let deliver = (_answer: unknown) => {};
  const answer = new Promise((resolve) => {
    deliver = resolve;
  });
  const { show } = renderWithServer(screenOver({ packages: [partly()] }), answerWith(answer), address);
  await expect.element(partNotice).toBeVisible();
  deliver(whole);
  await expect.element(countsOfAll).toBeVisible();
  await expect.element(partNotice).not.toBeInTheDocument();

  // The device still has only one object of three. If the screen went back to the stored package
  // now, the counts would disappear and the notice would return.
  show(screenOver({ packages: [partly()], localOnly: true }));
  await expect.element(countsOfAll).toBeVisible();
  await expect.element(partNotice).not.toBeInTheDocument();
});

it('sends no request while the server can’t be used, and says how much of the project the device has', async () => {
  const asked: string[] = [];
  const offline = { packages: [partly()], localOnly: true };
  renderWithServer(screenOver(offline), (to) => asked.push(to), address);
  // Wait for the notice before looking at `asked`: the list is empty before the screen has
  // rendered, too, and would prove nothing.
  await expect.element(partNotice).toBeVisible();
  expect(asked).toEqual([]);
});

it('shows work that was delivered after the project was fetched', async () => {
  // The server's package has 0 of 4 cassettes installed, this one 3 of 4. The test therefore needs
  // both sources at once: the counts can only come from the server, and `3/4 C` only from the
  // device.
  const renewed = partly(
    { plannedCassettes: 4, installedCassettes: 3 },
    { issuedAt: '2026-03-01T09:30:00.000Z' },
  );
  renderWithServer(screenOver({ packages: [renewed] }), answerWith(whole), address);
  await expect.element(countsOfAll).toBeVisible();
  await expect.element(button('KVz KVz 1')).toHaveTextContent('3/4 C');
});

it.each([
  ['the error if there is no stored package', [], 'Der Eintrag ist nicht verfügbar.'],
  ['the stored package if there is one', [partly()], 'Offline-Objekte: 1 von 3'],
])('after a refusal, shows %s', async (_what, packages, text) => {
  // A function, so that each request gets a new response; the body of a `Response` can be read
  // only once.
  const refuse = () => Response.json({ code: 'NOT_FOUND' }, { status: 404 });
  renderWithServer(screenOver({ packages }), refuse, address);
  await expect.element(page.getByText(text)).toBeVisible();
});

it('never selects a node whose layer is hidden', async () => {
  await page.viewport(1280, 800);
  renderWithServer(screenOver({ packages: [whole], localOnly: true }), () => ({}), address);
  // Several buttons have `M1` in their name while the layer is visible, hence `first()`. Further
  // down, the card is gone and the plain locator has to match exactly one button.
  await button('M1').first().click();
  await expect.element(inspector).toHaveTextContent('M1');
  await page.getByRole('checkbox', { name: 'Schächte & Muffen' }).click();
  await expect.element(inspector).not.toBeInTheDocument();
  await expect.element(button('MUFFE M1')).not.toBeInTheDocument();
  // This click must have no effect, not even later: when the layer is switched on again, the card
  // returns but the inspector stays closed.
  await button('M1').click();
  await page.getByRole('checkbox', { name: 'Schächte & Muffen' }).click();
  await expect.element(button('MUFFE M1')).toBeInTheDocument();
  await expect.element(inspector).not.toBeInTheDocument();
});

// The last column is the element that had the focus when the node was chosen. With Tab that is the
// result itself, with Enter it is still the search field.
it.each([
  ['a search result', '{Tab}{Enter}', () => button('KVz KVz 1')],
  ['the first search result with Enter', '{Enter}', () => page.getByRole('searchbox')],
])(
  'moves the keyboard focus into the inspector after choosing %s, and back when it closes',
  async (_, keys, back) => {
    await page.viewport(1280, 800);
    renderWithServer(screenOver({ packages: [whole], localOnly: true }), () => ({}), address);
    await page.getByRole('searchbox').fill('uferweg');
    await userEvent.keyboard(keys);
    await expect.element(inspector).toHaveTextContent('KVz 1');
    await expect.element(inspector.getByRole('button', { name: 'Schließen' })).toHaveFocus();
    // Enter presses the close button, which works only because the line before has made sure that
    // it has the focus.
    await userEvent.keyboard('{Enter}');
    await expect.element(back()).toHaveFocus();
  },
);

/**
 * May stand below the tests, as their callbacks run after the whole module has been evaluated. The
 * tables of `it.each` are evaluated immediately and couldn't use it.
 */
const address = `/projects/${PROJECT_ID}/topology`;

function screenOver(offline: Partial<OfflineData>) {
  const device = { localOnly: false, ready: true, packages: [], operations: [], ...offline };
  return (
    <OfflineDataContext value={device}>
      <Routes>
        <Route path="/projects/:id/topology" element={<TopologyCadScreen user={{ role: 'EMPLOYEE' }} />} />
      </Routes>
    </OfflineDataContext>
  );
}

/**
 * Accepts a promise as well as a package; the first test passes one that is still open. Any other
 * path gets a list with one entry.
 */
function answerWith(offlinePackage: unknown) {
  return (to: string) => (to.endsWith('/offline/package') ? offlinePackage : { items: [{ number: 1 }] });
}
