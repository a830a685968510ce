import type german from './de.json';
import type { germanExtras } from './extraTexts.ts';
import { texts } from './texts.ts';

type PathsOf<Tree> = {
  [Key in keyof Tree & string]: Tree[Key] extends string
    ? Key | WithoutPlural<Key>
    : `${Key}.${PathsOf<Tree[Key]>}`;
}[keyof Tree & string];
type WithoutPlural<Key extends string> = Key extends `${infer Stem}_other` ? Stem : never;

/** All keys of the catalogues, so that a misspelt key doesn't compile. */
export type TextKey = PathsOf<typeof german> | PathsOf<typeof germanExtras>;
export type TextValues = Readonly<Record<string, string | number>>;

/**
 * Returns the text of a key that is written out in the code. If the key ends in a code of the server that has no
 * text, returns that code.
 */
export function translate(key: TextKey, values?: TextValues): string {
  return translateFirst([key], values) ?? key.slice(key.lastIndexOf('.') + 1);
}

/**
 * Returns the text of the first key that has one; undefined if none has. For keys that are built from codes and
 * values.
 */
export function translateFirst(keys: readonly string[], values?: TextValues): string | undefined {
  for (const key of keys) {
    const text = values ? lookUp(key, values) : lookUpOnce(key);
    if (text !== '') return text;
  }
  return undefined;
}

/**
 * Returns all texts directly below a key, by the last part of their keys: for choices between codes that have
 * texts.
 */
export function translateAll(key: string): ReadonlyMap<string, string> {
  const branches = ['catalogue', 'extras'].map((ns): unknown => texts.t(key, { ns, returnObjects: true }));
  return new Map(
    branches.flatMap((branch) =>
      typeof branch === 'object' && branch !== null
        ? Object.entries(branch).filter(([, text]) => typeof text === 'string')
        : [],
    ),
  );
}

// Cached, since a screen needs the same texts for each render.
const knownTexts = new Map<string, string>();
texts.on('languageChanged', () => knownTexts.clear());

function lookUpOnce(key: string): string {
  const text = knownTexts.get(key) ?? lookUp(key, {});
  knownTexts.set(key, text);
  return text;
}

/** Returns an empty string if the key has no text. */
function lookUp(key: string, values: TextValues): string {
  // The other values are passed as `replace`, since a value named `lng` among the options would change the
  // language.
  const { count } = values;
  const plural = typeof count === 'number' ? { count } : {};
  const text: unknown = texts.t(key, { ...plural, replace: values, defaultValue: '', returnObjects: true });
  return typeof text === 'string' ? text : '';
}
