import { texts } from './texts.ts';

type LanguageMode = 'auto' | 'de' | 'ru';
export type Language = 'de' | 'ru';

let mode: LanguageMode = 'auto';
let ownChoices = 0;

/** 'auto' means Russian if the browser prefers it, and German otherwise. */
export function resolveLanguageMode(
  languageMode: LanguageMode,
  browserLanguages: readonly string[] = globalThis.navigator?.languages ?? [],
): Language {
  if (languageMode !== 'auto') return languageMode;
  return browserLanguages[0]?.toLowerCase().split('-')[0] === 'ru' ? 'ru' : 'de';
}

/** Activates the language of a mode. `chosenByUser` marks a choice made in the settings. */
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

/**
 * Counts the user's language choices in the settings. If it has changed since a request was sent, the language in
 * the answer is outdated and must not be applied.
 */
export function countOwnLanguageChoices(): number {
  return ownChoices;
}
