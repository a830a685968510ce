import { createRoot } from 'react-dom/client';
import { createBrowserRouter, RouterProvider } from 'react-router';
import '../src/core/ui/tokens.css';
import '../src/core/ui/look.css';
import { useLayoutEffect } from 'react';
import { FilterTabs } from '../src/core/ui/FilterTabs.tsx';
import { useSearchParamState } from '../src/core/ui/useSearchParamState.ts';
import { applyLanguageMode } from '../src/translations/languageMode.ts';
import { useTexts } from '../src/translations/useTexts.ts';
import { Controls } from './gallery/Controls.tsx';
import { Dialogs } from './gallery/Dialogs.tsx';
import { Frame } from './gallery/Frame.tsx';
import { Headers } from './gallery/Headers.tsx';
import { Lists } from './gallery/Lists.tsx';
import { States } from './gallery/States.tsx';

/** Every shared element on one page; the address keeps appearance and language: ?theme=dark&language=ru */
function Gallery() {
  const { t } = useTexts();
  const [theme, setTheme] = useSearchParamState('theme', 'light');
  const [language, setLanguage] = useSearchParamState('language', 'de');

  useLayoutEffect(() => {
    document.documentElement.dataset.theme = theme;
    applyLanguageMode(language === 'ru' ? 'ru' : 'de');
  }, [theme, language]);

  return (
    <Frame>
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
    </Frame>
  );
}

const root = document.getElementById('root');
const router = createBrowserRouter([{ path: '*', Component: Gallery }]);
if (root) createRoot(root).render(<RouterProvider router={router} />);
