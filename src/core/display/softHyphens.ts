/**
 * Adds soft hyphens to long words, for narrow places: most phones can't hyphenate German and Russian by themselves.
 * German words break between their parts, Russian words between syllables.
 */
export function softHyphens(text: string): string {
  return text.replace(longWord, (word) => word.replace(places, '\u00ad'));
}

const longWord = /\p{L}{12,}/gu;
/** Parts of the trade's German words after which a break is allowed: prefixes, connecting endings, whole words. */
const germanParts =
  'abge|freige|vorge|zurück|ions|keits|täts|ungs|arbeits|durchgangs|endkappen|entwurfs|firmen|haupt|haus|import|kabel|kassetten|längen|material|mikrorohr|montage|muffen|objekt|passwort|projekt|reserve|rohr|röhrchen|routen|schacht|spleiß|tuben|unternehmens|verbands|werks|zusammen';
const vowel = '[аеёиоуыэюя]';
const consonant = '[бвгджзклмнпрстфхцчшщ]';
const places = new RegExp(
  [
    `(?<=${germanParts})(?!ungen)(?=\\p{Ll}{5})`,
    `(?<=[а-яё]{2}${vowel})(?=${consonant}${vowel}[а-яё])`,
    `(?<=[а-яё]${vowel}${consonant})(?![лр])(?=${consonant}${vowel}[а-яё])`,
  ].join('|'),
  'giu',
);
