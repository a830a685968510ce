import i18next, { type i18n } from 'i18next';
import german from './de.json' with { type: 'json' };
import { germanExtras, russianExtras } from './extraTexts.ts';
import russian from './ru.json' with { type: 'json' };

/** The i18next instance with both catalogues. Screens use it through `useTexts` and `translate`. */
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
  // The server may omit a value that a text needs.
  missingInterpolationHandler: () => '—',
  react: { useSuspense: false },
});
