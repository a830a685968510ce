/*
 * Checks that the German and Russian catalogues stay in step, and that key lookup and the choice
 * of language give the expected results. The lookups run against the one shared i18next instance,
 * so a language set through `applyLanguageMode` stays in force until the next call.
 */
import { afterEach, describe, expect, it } from 'vitest';
import german from './de.json';
import { applyLanguageMode, resolveLanguageMode } from './languageMode.ts';
import russian from './ru.json';
import { translate, translateFirst } from './translate.ts';

// Without this reset, the Russian rows would leave their language active for later tests that
// expect German texts without setting it.
afterEach(() => applyLanguageMode('de'));

describe('catalogues', () => {
  it('contain the same texts with the same placeholders', () => {
    const [germanLeaves, russianLeaves] = [leavesOf(german), leavesOf(russian)];
    // Plural suffixes are part of the keys, so a Russian form such as `trash.days_few` needs a
    // German entry too.
    expect([...russianLeaves.keys()].sort()).toEqual([...germanLeaves.keys()].sort());
    expect(Object.keys(russian)).toEqual(Object.keys(german));
    // Order and repetition of placeholders don't count; a text without any gives an empty list.
    const placeholders = (text = '') => [...new Set(text.match(/\{\{\w+\}\}/g))].sort();
    const differing = [...germanLeaves].filter(
      ([key, text]) => placeholders(text).join() !== placeholders(russianLeaves.get(key)).join(),
    );
    expect(differing).toEqual([]);
  });
});

describe('the lookup', () => {
  // `undefined` takes the cached path without a count, while `{}` reaches the handler that prints
  // a dash. In Russian, 21 takes the `one` form.
  it.each([
    ['de', 'syncControl.pending', { count: 1 }, '1 ausstehende Aktion'],
    ['de', 'syncControl.pending', { count: 0 }, '0 ausstehende Aktionen'],
    ['de', 'syncControl.pending', undefined, 'Änderungen warten auf Bestätigung'],
    ['de', 'network.muffeCount', { count: 3 }, 'Muffen: 3'],
    ['de', 'network.muffeCount', {}, 'Muffen: —'],
    ['ru', 'trash.days', { count: 2 }, russian.trash.days_few.replace('{{count}}', '2')],
    ['ru', 'trash.days', { count: 5 }, russian.trash.days_many.replace('{{count}}', '5')],
    ['ru', 'trash.days', { count: 21 }, russian.trash.days_one.replace('{{count}}', '21')],
    [
      'ru',
      'projectMap.gpsConfirmBody',
      { label: 'S1', lat: 52.5, lng: 13.4, accuracy: 6 },
      'Точка S1: широта 52.5, долгота 13.4 (точность ±6 м).',
    ],
  ] as const)('finds the text in %s for the key %s with the values %o', (language, key, values, expected) => {
    applyLanguageMode(language);
    expect(translate(key, values)).toBe(expected);
  });

  it('skips keys that have no text, and keys that contain other keys', () => {
    // `errors` yields an object, which `lookUp` turns into an empty string, so the third key wins.
    expect(translateFirst(['errors.NO_SUCH_CODE', 'errors', 'errors.SERVER_ERROR'])).toBe(
      german.errors.SERVER_ERROR,
    );
    expect(translateFirst(['errors.NO_SUCH_CODE'])).toBeUndefined();
    expect(translateFirst(['planning.tabs.Vorschläge'])).toBe(german.planning.tabs.Vorschläge);
  });
});

// Only the first browser language decides: `uk-UA` before `ru-RU` gives German.
it.each([
  ['auto', ['ru-RU', 'de-DE'], 'ru'],
  ['auto', ['RU'], 'ru'],
  ['auto', ['uk-UA', 'ru-RU'], 'de'],
  ['auto', [], 'de'],
  ['ru', ['de'], 'ru'],
] as const)('the language mode %s with the browser languages %o means %s', (mode, languages, expected) => {
  expect(resolveLanguageMode(mode, languages)).toBe(expected);
});

function leavesOf(tree: object, path = ''): Map<string, string> {
  // Nested keys are joined with dots: `{ a: { b: 'x' } }` becomes `a.b` → `x`.
  return new Map(
    Object.entries(tree).flatMap(([key, value]: [string, unknown]) =>
      typeof value === 'string'
        ? [[path + key, value] as const]
        : [...leavesOf(value as object, `${path}${key}.`)],
    ),
  );
}
