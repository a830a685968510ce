/*
 * Checks that CrashBoundary contains a failure and recovers when its address changes. One test
 * takes the address from a router and lets a screen throw while rendering. The other passes the
 * address by hand and lets the download of a screen fail once.
 */
import { Link, MemoryRouter, Route, Routes, useLocation } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onDemand } from '../core/ui/onDemand.tsx';
import { renderForTest } from '../core/ui/renderForTest.ts';
import { CrashBoundary } from './CrashBoundary.tsx';

test('replaces a screen that fails to render with a notice, and shows the next screen', async () => {
  // React logs errors even if a boundary catches them, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  renderForTest(
    <MemoryRouter initialEntries={['/broken']}>
      <Link to="/sound">A way out</Link>
      <Screens />
    </MemoryRouter>,
  );
  await expect.element(page.getByRole('alert')).toHaveTextContent('Lokale Daten bleiben erhalten');

  // The link lies outside the boundary, so it must still work while the notice is shown.
  await userEvent.click(page.getByText('A way out'));
  await expect.element(page.getByText('drawn')).toBeVisible();
});

/**
 * This is a component of its own because useLocation only works below the router.
 */
function Screens() {
  return (
    <CrashBoundary address={useLocation().pathname}>
      <Routes>
        <Route path="/broken" element={<Broken />} />
        <Route path="/sound" element={<p>drawn</p>} />
      </Routes>
    </CrashBoundary>
  );
}

function Broken(): never {
  throw new Error('A fault in this screen');
}

test('loads the module of a screen again if the screen is reopened after a failed download', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Only the first call is rejected. Later calls fall back to the function that delivers the
  // screen.
  const fetchScreen = vi
    .fn(async () => () => <p>the screen</p>)
    .mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module'));
  // The component is created once and reused, so the second download can't come from a new
  // component.
  const Screen = onDemand(fetchScreen);
  const open = (address: string) => (
    <CrashBoundary address={address}>{address === '/other' ? <p>another</p> : <Screen />}</CrashBoundary>
  );
  // The returned function renders into the same tree, so the boundary keeps its state and only the
  // new address can clear the error.
  const show = renderForTest(open('/projects'));
  await expect.element(page.getByRole('alert')).toBeVisible();
  show(open('/other'));
  await expect.element(page.getByText('another')).toBeVisible();
  show(open('/projects'));
  await expect.element(page.getByText('the screen')).toBeVisible();
});
