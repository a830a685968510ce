/*
 * Turns a message code and its values into a finished German or Russian sentence. A `Sentence`
 * carries just the code and the values; the language comes in when `writeSentence` looks up the
 * text, so the same object can be written out in both languages. The table of texts drives the
 * types: its keys become `SentenceCode`, and `satisfies` makes the compiler reject an entry that
 * lacks a language of `IssueLanguage`.
 */
import type { IssueLanguage } from './writeIssue.ts';

/** What the service says about a correction. Names in braces are filled in. */
const texts = {
  CELL_CORRECTED: { de: '{sheet}, Zeile {row}: {column}', ru: '{sheet}, строка {row}: {column}' },
  CELLS_CORRECTED: { de: 'Zellen korrigiert: {count}', ru: 'Исправлено ячеек: {count}' },
  ROWS_CONFIRMED: { de: 'Als geprüft bestätigt: {count}', ru: 'Подтверждено после проверки: {count}' },
  ROW_ADDED: { de: '{sheet}: Zeile {row} hinzugefügt', ru: '{sheet}: добавлена строка {row}' },
  ROW_REMOVED: { de: '{sheet}: Zeile {row} wieder entfernt', ru: '{sheet}: строка {row} удалена' },
  CONFLICT_DECIDED: { de: 'Konflikt entschieden: {object}', ru: 'Конфликт решён: {object}' },
  UNKNOWN_OBJECT: {
    de: 'Das Objekt gibt es in diesem Import nicht mehr.',
    ru: 'Этого объекта в импорте больше нет.',
  },
  NOTHING_TO_UNDO: {
    de: 'Die letzte Änderung wurde nicht in dieser Prüfung gemacht. Sie lässt sich hier nicht zurücknehmen.',
    ru: 'Последнее изменение сделано не в этой проверке. Здесь его нельзя отменить.',
  },
  OBJECT_CHANGED: { de: 'Angaben zu {object} geändert', ru: 'Изменены данные: {object}' },
  EVS_ADDED: { de: 'EVS {evs} angelegt', ru: 'Добавлен EVS {evs}' },
  EVS_ASSIGNED: {
    de: '{cable}: HK-Bd {tubes} auf EVS-Positionen verteilt',
    ru: '{cable}: HK-Bd {tubes} распределены по позициям EVS',
  },
  EVS_COMPLETE: {
    de: 'Jedes gespleißte HK-Bd hat schon seine Position.',
    ru: 'У каждого HK-Bd со сваркой уже есть позиция.',
  },
  EVS_OF_OTHERS: {
    de: 'Darunter sind Positionen in EVS, die auch {cables} nutzt. Bitte prüfen Sie, ob sie frei bleiben sollten.',
    ru: 'Среди них позиции в EVS, где уже размещён {cables}. Проверьте, не нужно ли оставить их свободными.',
  },
  EVS_FULL: {
    de: 'Für HK-Bd {tubes} ist keine Position frei. Bitte legen Sie einen weiteren EVS an.',
    ru: 'Для HK-Bd {tubes} нет свободной позиции. Добавьте ещё один EVS.',
  },
  FIBERS_NORMALIZED: {
    de: '{cable}: Fasern durch die ganze EVS gezählt',
    ru: '{cable}: волокна пронумерованы по всему EVS',
  },
  SPLICES_CONFIRMED: {
    de: '{muffe}: Spleiße bestätigt: {count}',
    ru: '{muffe}: подтверждено сварок: {count}',
  },
  TUBES_KEPT: {
    de: '{muffe}: Bd {tubes} von {cable} als Reserve behalten',
    ru: '{muffe}: Bd {tubes} кабеля {cable} оставлены в резерве',
  },
  TUBES_SPLICED: {
    de: '{muffe}: Bd {tubes} von {cable} gespleißt',
    ru: '{muffe}: Bd {tubes} кабеля {cable} назначены на сварку',
  },
  HOUSES_EXCLUDED: {
    de: '{muffe}: Hausanschlüsse aus den Spleißen genommen: {count}',
    ru: '{muffe}: домовых вводов исключено из сварок: {count}',
  },
  RESERVES_CONFIRMED: { de: 'Reserven bestätigt: {count}', ru: 'Подтверждено резервов: {count}' },
  RESERVE_SPLICED: { de: 'Reserve in einen Spleiß umgewandelt', ru: 'Резерв переведён в сварку' },
  RESERVE_GONE: {
    de: 'Dieses Bündel ist keine Reserve mehr.',
    ru: 'Этот модуль больше не в резерве.',
  },
  ACTION_IMPOSSIBLE: { de: 'So lässt sich das nicht ändern.', ru: 'Такое изменение невозможно.' },
  OVERWRITE_UNCONFIRMED: {
    de: 'Das ändert Zuweisungen, die schon bestätigt sind. Bitte bestätigen Sie auch diese Änderung.',
    ru: 'Это изменит уже подтверждённые назначения. Подтвердите и это изменение.',
  },
  FACT_CHANGED: { de: '{fact} (bisher {was})', ru: '{fact} (ранее {was})' },
  FURTHER_LINES: { de: 'Dazu weitere: {count}', ru: 'И ещё: {count}' },
  OPEN_AFTERWARDS: { de: 'Danach noch zu klären: {issue}', ru: 'Останется решить: {issue}' },
} as const satisfies Record<string, Readonly<Record<IssueLanguage, string>>>;

/**
 * Derived from the table, so a new entry is a valid code at once. Renaming one breaks sentences
 * kept under the old code: the lookup finds no entry and throws.
 */
export type SentenceCode = keyof typeof texts;

/** Kept without its words, since others may read it in another language. */
export interface Sentence {
  readonly code: SentenceCode;
  /**
   * Keys must match the names in braces, which the compiler doesn't check: `FACT_CHANGED` needs
   * `fact` and `was`. Values appear unchanged in both languages, so words in them aren't
   * translated.
   */
  readonly values?: Readonly<Record<string, string | number>>;
}

/**
 * For example, `CELL_CORRECTED` with sheet "Cables", row 3 and column "X" gives "Cables, Zeile 3:
 * X" in German.
 */
export function writeSentence(language: IssueLanguage, { code, values = {} }: Sentence): string {
  // A missing value becomes a dash, while 0 and an empty text are kept, since `??` replaces only
  // null and undefined. The callback inserts values literally, even if they contain "$&", and
  // braces inside a value aren't filled in again.
  return texts[code][language].replace(/\{(\w+)\}/g, (_, name) => String(values[name] ?? '—'));
}
