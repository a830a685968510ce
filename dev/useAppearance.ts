import { useLayoutEffect } from 'react';
import { useSearchParams } from 'react-router';
import { applyLanguageMode } from '../src/translations/languageMode.ts';

/** Takes appearance and language from the address: ?theme=dark&language=ru */
export function useAppearance() {
  const [parameters] = useSearchParams();
  const theme = parameters.get('theme') ?? 'light';
  const language = parameters.get('language') === 'ru' ? 'ru' : 'de';
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = theme;
    applyLanguageMode(language);
  }, [theme, language]);
}
