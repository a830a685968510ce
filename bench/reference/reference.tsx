import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { z } from 'zod';
import { translate } from '../../src/translations/translate.ts';

// The least that a page with these libraries can do: it shows one line that has passed through each of them.
const line = z.string().parse(translate('brand'));
const router = createMemoryRouter([{ path: '*', element: <p className="nrv-menu-tile">{line}</p> }]);
const page = document.getElementById('root');
if (page) {
  createRoot(page).render(
    <QueryClientProvider client={new QueryClient()}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  );
}
window.addEventListener('load', () => void navigator.serviceWorker.register('/sw.js'));
