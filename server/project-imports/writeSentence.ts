import type { IssueLanguage } from './writeIssue.ts';

/** What the service says about a correction. Names in braces are filled in. */
const texts = {
  CELL_CORRECTED: { de: '{sheet}, Zeile {row}: {column}', ru: '{sheet}, строка {row}: {column}' },
  CELLS_CORRECTED: { de: 'Zellen korrigiert: {count}', ru: 'Исправлено ячеек: {count}' },
  ROWS_CONFIRMED: { de: 'Als geprüft bestätigt: {count}', ru: 'Подтверждено после проверки: {count}' },
  ROW_ADDED: { de: '{sheet}: Zeile {row} hinzugefügt', ru: '{sheet}: добавлена строка {row}' },
  ROW_REMOVED: { de: '{sheet}: Zeile {row} wieder entfernt', ru: '{sheet}: строка {row} удалена' },
  UNKNOWN_OBJECT: {
    de: 'Das Objekt gibt es in diesem Import nicht mehr.',
    ru: 'Этого объекта в импорте больше нет.',
  },
  NOTHING_TO_UNDO: {
    de: 'Die letzte Änderung wurde nicht in dieser Prüfung gemacht. Sie lässt sich hier nicht zurücknehmen.',
    ru: 'Последнее изменение сделано не в этой проверке. Здесь его нельзя отменить.',
  },
  OBJECT_CHANGED: { de: 'Angaben zu {object} geändert', ru: 'Изменены данные: {object}' },
  ACTION_IMPOSSIBLE: { de: 'So lässt sich das nicht ändern.', ru: 'Такое изменение невозможно.' },
  OVERWRITE_UNCONFIRMED: {
    de: 'Das ändert Zuweisungen, die schon bestätigt sind. Bitte bestätigen Sie auch diese Änderung.',
    ru: 'Это изменит уже подтверждённые назначения. Подтвердите и это изменение.',
  },
  FACT_CHANGED: { de: '{fact} (bisher {was})', ru: '{fact} (ранее {was})' },
  FURTHER_LINES: { de: 'Dazu weitere: {count}', ru: 'И ещё: {count}' },
  OPEN_AFTERWARDS: { de: 'Danach noch zu klären: {issue}', ru: 'Останется решить: {issue}' },
} as const satisfies Record<string, Readonly<Record<IssueLanguage, string>>>;

export type SentenceCode = keyof typeof texts;

/** Kept without its words, since others may read it in another language. */
export interface Sentence {
  readonly code: SentenceCode;
  readonly values?: Readonly<Record<string, string | number>>;
}

export function writeSentence(language: IssueLanguage, { code, values = {} }: Sentence): string {
  return texts[code][language].replace(/\{(\w+)\}/g, (_, name) => String(values[name] ?? '—'));
}
