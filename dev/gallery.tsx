/*
 * Mounts the gallery of shared UI elements inside the application's own layout, with a made-up
 * user. Two rows of tabs write theme and language to the address, and an effect carries them from
 * there to the document, so a link or a reload brings back the same look.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { createBrowserRouter, RouterProvider } from 'react-router';
import '../src/core/ui/tokens.css';
import '../src/core/ui/look.css';
import { useLayoutEffect } from 'react';
import { AppLayout } from '../src/app/frame/AppLayout.tsx';
import type { User } from '../src/core/contracts/accounts.ts';
import { FilterTabs } from '../src/core/ui/FilterTabs.tsx';
import { useSearchParamState } from '../src/core/ui/useSearchParamState.ts';
import { applyLanguageMode } from '../src/translations/languageMode.ts';
import { useTexts } from '../src/translations/useTexts.ts';
import { Controls } from './gallery/Controls.tsx';
import { Dialogs } from './gallery/Dialogs.tsx';
import { Headers } from './gallery/Headers.tsx';
import { Lists } from './gallery/Lists.tsx';
import { States } from './gallery/States.tsx';

/**
 * Shows the main shared UI elements on one page. The address keeps appearance and language: ?theme=dark&language=ru
 */
function Gallery() {
  const { t } = useTexts();
  // The second argument is the value used while the address has none.
  const [theme, setTheme] = useSearchParamState('theme', 'light');
  const [language, setLanguage] = useSearchParamState('language', 'de');

  // A layout effect runs before the browser paints, so a dark page doesn't flash up light first.
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = theme;
    // The address can hold any text, so everything other than 'ru' falls back to 'de'.
    applyLanguageMode(language === 'ru' ? 'ru' : 'de');
  }, [theme, language]);

  return (
    <AppLayout user={user}>
      <FilterTabs
        items={[
          { value: 'light', label: t('light') },
          { value: 'dark', label: t('dark') },
        ]}
        value={theme}
        onChange={setTheme}
      />
      <FilterTabs
        items={[
          { value: 'de', label: t('de') },
          { value: 'ru', label: t('ru') },
        ]}
        value={language}
        onChange={setLanguage}
      />
      <Headers />
      <Lists />
      <Controls />
      <Dialogs />
      <States />
    </AppLayout>
  );
}

/**
 * Stands below the component that uses it, which works because Gallery reads it only while
 * rendering, after the whole module has run.
 */
const user: User = {
  id: 'c0ffee00-0000-4000-8000-000000000001',
  login: 'office',
  email: null,
  name: 'Jana Vogt',
  role: 'ADMIN',
  languageMode: 'auto',
  mustChangePassword: false,
  organizationId: 'c0ffee00-0000-4000-8000-000000000002',
  organizationName: 'Nordlicht Tiefbau',
};

const root = document.getElementById('root');
/**
 * The layout and the search parameters need a router around them, and '*' matches whatever path
 * the page is served from.
 */
const router = createBrowserRouter([{ path: '*', Component: Gallery }]);
if (root) {
  createRoot(root).render(
    <QueryClientProvider client={new QueryClient()}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  );
}
