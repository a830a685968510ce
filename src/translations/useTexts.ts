import { useSyncExternalStore } from 'react';
import type { Language } from './languageMode.ts';
import { texts } from './texts.ts';
import { translate, translateFirst } from './translate.ts';

/** The lookups, and the active language; the calling element is drawn anew when the language changes. */
export function useTexts() {
  const language = useSyncExternalStore(subscribe, currentLanguage);
  return {
    t: translate,
    tFirst: translateFirst,
    language,
    locale: language === 'ru' ? 'ru-RU' : 'de-DE',
  } as const;
}

function subscribe(listener: () => void): () => void {
  texts.on('languageChanged', listener);
  return () => texts.off('languageChanged', listener);
}

function currentLanguage(): Language {
  return texts.language === 'ru' ? 'ru' : 'de';
}
