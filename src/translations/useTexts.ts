import { useSyncExternalStore } from 'react';
import { currentLanguage, currentLocale } from './currentLanguage.ts';
import { texts } from './texts.ts';
import { translate, translateFirst } from './translate.ts';

/** Returns the lookup functions and the active language. The component rerenders when the language changes. */
export function useTexts() {
  const language = useSyncExternalStore(subscribe, currentLanguage);
  return {
    t: translate,
    tFirst: translateFirst,
    language,
    locale: currentLocale(),
  } as const;
}

function subscribe(listener: () => void): () => void {
  texts.on('languageChanged', listener);
  return () => texts.off('languageChanged', listener);
}
