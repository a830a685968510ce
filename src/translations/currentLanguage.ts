import type { Language } from './languageMode.ts';
import { texts } from './texts.ts';

export function currentLanguage(): Language {
  return texts.language === 'ru' ? 'ru' : 'de';
}

/** Returns the locale for numbers and dates in the current language. */
export function currentLocale(): 'de-DE' | 'ru-RU' {
  return currentLanguage() === 'ru' ? 'ru-RU' : 'de-DE';
}
