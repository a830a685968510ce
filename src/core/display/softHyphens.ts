/**
 * Marks where the long words of a text may break, for places that are narrower than they are: most phones don't know it of
 * German and Russian words. German ones break between their parts, Russian ones between syllables.
 */
export function softHyphens(text: string): string {
  return text.replace(longWord, (word) => word.replace(places, '\u00ad'));
}

const longWord = /\p{L}{12,}/gu;
/** What others follow in the trade's words: prefixes, endings that bind, whole parts. */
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
