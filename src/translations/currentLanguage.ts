import type { Language } from './languageMode.ts';
import { texts } from './texts.ts';

export function currentLanguage(): Language {
  return texts.language === 'ru' ? 'ru' : 'de';
}

/** How numbers and dates are written in it. */
export function currentLocale(): 'de-DE' | 'ru-RU' {
  return currentLanguage() === 'ru' ? 'ru-RU' : 'de-DE';
}
