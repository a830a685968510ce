import type german from './de.json';
import type { germanExtras } from './extraTexts.ts';
import { texts } from './texts.ts';

type PathsOf<Tree> = {
  [Key in keyof Tree & string]: Tree[Key] extends string
    ? Key | WithoutPlural<Key>
    : `${Key}.${PathsOf<Tree[Key]>}`;
}[keyof Tree & string];
type WithoutPlural<Key extends string> = Key extends `${infer Stem}_other` ? Stem : never;

/** Every key of the catalogues, so that a mistyped one doesn't compile. */
export type TextKey = PathsOf<typeof german> | PathsOf<typeof germanExtras>;
export type TextValues = Readonly<Record<string, string | number>>;

/**
 * The text of a key that is written out in the code. Where its last part is a code of the server that has no text yet, it
 * shows as it is.
 */
export function translate(key: TextKey, values?: TextValues): string {
  return translateFirst([key], values) ?? key.slice(key.lastIndexOf('.') + 1);
}

/** The text of the first key that has one: for keys put together from codes and values. None when no key has one. */
export function translateFirst(keys: readonly string[], values?: TextValues): string | undefined {
  for (const key of keys) {
    const text = values ? lookUp(key, values) : lookUpOnce(key);
    if (text !== '') return text;
  }
  return undefined;
}

/** All texts below a key, by what follows it: for choices out of codes that have texts. */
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

// A screen asks for the same texts each time it is drawn.
const knownTexts = new Map<string, string>();
texts.on('languageChanged', () => knownTexts.clear());

function lookUpOnce(key: string): string {
  const text = knownTexts.get(key) ?? lookUp(key, {});
  knownTexts.set(key, text);
  return text;
}

/** Empty for a key without a text of its own. */
function lookUp(key: string, values: TextValues): string {
  // Apart from the options, among which `lng` would be another language.
  const { count } = values;
  const plural = typeof count === 'number' ? { count } : {};
  const text: unknown = texts.t(key, { ...plural, replace: values, defaultValue: '', returnObjects: true });
  return typeof text === 'string' ? text : '';
}
