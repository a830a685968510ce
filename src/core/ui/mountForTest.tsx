import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { onTestFinished } from 'vitest';

/** Shows an element in the test's browser, at an address of its own, until the test ends. */
export function mountForTest(element: ReactNode, address = '/') {
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  const router = createMemoryRouter([{ path: '*', element }], { initialEntries: ['/before', address] });
  root.render(<RouterProvider router={router} />);
  onTestFinished(() => {
    root.unmount();
    container.remove();
  });
  return router;
}
