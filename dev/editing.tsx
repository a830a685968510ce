import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { useLayoutEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { createBrowserRouter, RouterProvider, useSearchParams } from 'react-router';
import '../src/core/ui/tokens.css';
import '../src/core/ui/look.css';
import { UnsavedChangesGuard } from '../src/editing/UnsavedChangesGuard.tsx';
import { applyLanguageMode } from '../src/translations/languageMode.ts';
import { CableEnds } from './editing/CableEnds.tsx';
import { CableMeters } from './editing/CableMeters.tsx';
import { Cassettes } from './editing/Cassettes.tsx';
import { PlanWidgets } from './editing/PlanWidgets.tsx';

/** The dialogs and widgets that change records, on records that live on this page: ?theme=dark&language=ru */
function Editing() {
  const [parameters] = useSearchParams();
  const theme = parameters.get('theme') ?? 'light';
  const language = parameters.get('language') === 'ru' ? 'ru' : 'de';
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = theme;
    applyLanguageMode(language);
  }, [theme, language]);

  return (
    <UnsavedChangesGuard>
      <main className="v-content">
        <Cassettes />
        <CableMeters />
        <CableEnds />
        <PlanWidgets />
      </main>
    </UnsavedChangesGuard>
  );
}

const root = document.getElementById('root');
const router = createBrowserRouter([{ path: '*', Component: Editing }]);
const cache = new QueryClient();
if (root) {
  createRoot(root).render(
    <QueryClientProvider client={cache}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  );
}
