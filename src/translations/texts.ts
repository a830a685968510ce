import i18next, { type i18n } from 'i18next';
import german from './de.json' with { type: 'json' };
import { germanExtras, russianExtras } from './extraTexts.ts';
import russian from './ru.json' with { type: 'json' };

/** The text-lookup runtime with both catalogues; the screens reach it through `useTexts` and `translate`. */
export const texts: i18n = i18next.createInstance();

void texts.init({
  lng: 'de',
  fallbackLng: 'de',
  initAsync: false,
  resources: {
    de: { catalogue: german, extras: germanExtras },
    ru: { catalogue: russian, extras: russianExtras },
  },
  ns: ['extras', 'catalogue'],
  defaultNS: 'extras',
  fallbackNS: 'catalogue',
  nsSeparator: false,
  contextSeparator: '\u0000',
  returnNull: false,
  interpolation: { escapeValue: false },
  // The server may leave out what a text names.
  missingInterpolationHandler: () => '—',
  react: { useSuspense: false },
});
