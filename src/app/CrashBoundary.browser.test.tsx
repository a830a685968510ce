import { Link, MemoryRouter, Route, Routes, useLocation } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showForTest } from '../core/ui/showForTest.ts';
import { CrashBoundary } from './CrashBoundary.tsx';

test('a screen that can’t be drawn leaves the frame standing, and the next address works', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  showForTest(
    <MemoryRouter initialEntries={['/broken']}>
      <Link to="/sound">A way out</Link>
      <Screens />
    </MemoryRouter>,
  );
  await expect.element(page.getByRole('alert')).toHaveTextContent('Lokale Daten bleiben erhalten');

  await userEvent.click(page.getByText('A way out'));
  await expect.element(page.getByText('drawn')).toBeVisible();
});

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
