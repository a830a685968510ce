export type IssueLanguage = 'de' | 'ru';
type Values = Readonly<Record<string, string | number>>;

/** What is wrong, by code. Names in braces are filled in; sheet, row and column stand before the text. */
const texts = {
  MULTIPLE_POP_NOT_SUPPORTED: {
    de: 'Das Projekt hat mehrere PoP/MFG. Unterstützt wird genau einer.',
    ru: 'В проекте несколько PoP/MFG. Поддерживается ровно один.',
  },
} as const satisfies Record<string, Readonly<Record<IssueLanguage, string>>>;

export type IssueCode = keyof typeof texts;

const placeWords = { de: { sheet: 'Blatt', row: 'Zeile' }, ru: { sheet: 'Лист', row: 'строка' } };

/** The message of an issue. It names sheet and row too, since some screens show nothing else. */
export function writeIssue(language: IssueLanguage, code: IssueCode, values: Values): string {
  const text = texts[code][language].replace(/\{(\w+)\}/g, (_, name) => String(values[name] ?? '—'));
  if (values.sheet === undefined) return text;
  const words = placeWords[language];
  const column = values.column === undefined ? '' : `, ${values.column}`;
  return `${words.sheet} ${values.sheet}, ${words.row} ${values.row}${column}: ${text}`;
}
