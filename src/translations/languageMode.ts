import { texts } from './texts.ts';

type LanguageMode = 'auto' | 'de' | 'ru';
export type Language = 'de' | 'ru';

let mode: LanguageMode = 'auto';
let ownChoices = 0;

/** Russian only for a browser that prefers it; German otherwise. */
export function resolveLanguageMode(
  languageMode: LanguageMode,
  browserLanguages: readonly string[] = globalThis.navigator?.languages ?? [],
): Language {
  if (languageMode !== 'auto') return languageMode;
  return browserLanguages[0]?.toLowerCase().split('-')[0] === 'ru' ? 'ru' : 'de';
}

/** Makes the mode's language the active one. `chosenByUser` marks a choice made in the settings. */
export function applyLanguageMode(languageMode: LanguageMode, chosenByUser = false): void {
  mode = languageMode;
  if (chosenByUser) ownChoices += 1;
  const language = resolveLanguageMode(languageMode);
  if (texts.language !== language) void texts.changeLanguage(language);
  if (typeof document !== 'undefined') document.documentElement.lang = language;
}

export function currentLanguageMode(): LanguageMode {
  return mode;
}

/** How often the user picked a mode in the settings: a late answer compares it before it applies a stored mode. */
export function countOwnLanguageChoices(): number {
  return ownChoices;
}
