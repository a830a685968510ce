/**
 * Turns stored codes into German or Russian text for the person who reads them. A table holds a
 * template in both languages for each code, and a sentence is kept as its code plus the values
 * that belong in the template, as in the summary of a workbook change. The language is chosen only
 * when the text is written, so one stored sentence can be shown to readers of either language. The
 * type of the codes is derived from the table's keys, which ties what can be stored to what can be
 * written. Nothing here changes state, so calls may come in any order.
 */
type Language = 'de' | 'ru';

/** The service's texts about corrections. Names in braces are replaced by values. */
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
  EVS_UNDECIDED: {
    de: 'Für HK-Bd {tubes} ist noch nichts entschieden. Tragen Sie hier eine Position ein, oder behalten Sie sie in ihrer Aufgabe als Reserve.',
    ru: 'По HK-Bd {tubes} ещё нет решения. Укажите здесь позицию или оставьте их в резерве в их задаче.',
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
  SPLICES_CHANGED: {
    de: '{muffe}: Spleiße geändert, aber noch nicht bestätigt: {count}',
    ru: '{muffe}: изменено сварок, но ещё не подтверждено: {count}',
  },
  STILL_WRONG: {
    de: 'Eine Bestätigung genügt hier nicht. Bitte korrigieren Sie zuerst: {issues}',
    ru: 'Одного подтверждения здесь недостаточно. Сначала исправьте: {issues}',
  },
  TUBE_TAKEN: {
    de: '{tube} ist in {place} zweimal vergeben: {uses}',
    ru: '{tube} занят в {place} дважды: {uses}',
  },
  TUBE_ONTO_ITSELF: {
    de: '{tube} lässt sich nicht auf sich selbst spleißen.',
    ru: '{tube} нельзя сварить с самим собой.',
  },
  TUBES_LACKING: {
    de: '{cable} hat nur {count} Bündel, {tubes} gibt es nicht.',
    ru: 'В кабеле {cable} только {count} модулей, {tubes} в нём нет.',
  },
  POSITION_TAKEN: {
    de: 'Auf derselben EVS-Position liegen: {use}; {other}',
    ru: 'На одной позиции EVS: {use}; {other}',
  },
  CABLE_ELSEWHERE: {
    de: '{cable} beginnt und endet nicht an {place}.',
    ru: '{cable} не начинается и не заканчивается в {place}.',
  },
  SPLICE_AIMLESS: {
    de: '{place}: {use} führt nicht weiter. Gespleißt wird von einem Kabel, das hier ankommt, auf eines, das hier beginnt.',
    ru: '{place}: {use} никуда не ведёт. Сваривают приходящий сюда кабель с тем, который отсюда уходит.',
  },
  SPLICE_INCOMPLETE: {
    de: '{place}: {use} ist unvollständig. Es fehlt: {missing}.',
    ru: '{place}: {use} указано не полностью. Не хватает: {missing}.',
  },
  EVS_LACKING: {
    de: 'EVS {evs} gibt es noch nicht. Bitte fügen Sie ihn zuerst hinzu.',
    ru: 'EVS {evs} ещё нет. Сначала добавьте его.',
  },
  SIZE_DOUBTFUL: {
    de: '{tubes} von {cable} standen bisher in keiner Zeile. Hat das Kabel wirklich {count} Fasern?',
    ru: '{tubes} кабеля {cable} пока не упоминались ни в одной строке. В кабеле точно {count} волокон?',
  },
  TUBES_KEPT: {
    de: '{muffe}: {tubes} von {cable} als Reserve behalten',
    ru: '{muffe}: {tubes} кабеля {cable} оставлены в резерве',
  },
  TUBES_SPLICED: {
    de: '{muffe}: {tubes} von {cable} gespleißt',
    ru: '{muffe}: {tubes} кабеля {cable} назначены на сварку',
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
  GROUP_CONFIRMED: { de: '{object}: wie in der Datei bestätigt', ru: '{object}: подтверждено как в файле' },
  GROUP_PARTLY_CONFIRMED: {
    de: '{object}: wie in der Datei bestätigt: {count} von {all}',
    ru: '{object}: подтверждено как в файле: {count} из {all}',
  },
  COUNTS_ADOPTED: {
    de: '{object}: Zahlen aus dem Spleißplan übernommen',
    ru: '{object}: приняты значения из карты сварок',
  },
  RECORD_MISNAMED: {
    de: 'Andere Zeilen nennen {id}, im Blatt {sheet} steht aber {written}. Gemeint ist vermutlich: {object}',
    ru: 'Другие строки ссылаются на {id}, а на листе {sheet} указано {written}. Вероятно, это: {object}',
  },
  RECORD_RENAMED: {
    de: '{object}: Kennung {id} statt {written}',
    ru: '{object}: идентификатор {id} вместо {written}',
  },
  GROUP_DEFERRED: { de: '{object}: zurückgestellt', ru: '{object}: отложено' },
  GROUP_GONE: {
    de: 'Diese Aufgabe gibt es nicht mehr. Sie ist schon erledigt.',
    ru: 'Этой задачи больше нет. Она уже решена.',
  },
  NOTHING_TO_CONFIRM: {
    de: 'Hier genügt keine Bestätigung. Bitte korrigieren Sie die Angaben.',
    ru: 'Здесь недостаточно подтверждения. Исправьте данные.',
  },
  CABLE_CHANGED: { de: 'Kabel {cable} geändert', ru: 'Изменён кабель {cable}' },
  CABLE_ENLARGED: {
    de: '{cable}: Faserzahl auf {fibers} erhöht',
    ru: '{cable}: число волокон увеличено до {fibers}',
  },
  CABLE_NOT_ENLARGED: {
    de: '{cable} hat schon {count} Fasern. Bitte wählen Sie eine höhere Zahl in vollen Bündeln zu 12.',
    ru: 'В кабеле {cable} уже {count} волокон. Укажите большее число, кратное 12.',
  },
  TUBES_RENUMBERED: {
    de: '{cable}: Nummern der Bündel berichtigt',
    ru: '{cable}: исправлены номера модулей',
  },
  TUBES_UNCLEAR: {
    de: '{place}: Es ist nicht eindeutig, was mit {tubes} gemeint ist. Frei: {free}. Bitte öffnen Sie die Zeile und tragen Sie die richtige Nummer ein.',
    ru: '{place}: неясно, что имеется в виду под {tubes}. Свободно: {free}. Откройте строку и впишите верный номер.',
  },
  TUBE_DOUBTFUL: {
    de: '{place}: Frei ist nur {free}. Wäre es mit {tubes} gemeint, bliebe ein Spleiß ohne Licht. Bitte prüfen Sie die Nummern in den Zeilen.',
    ru: '{place}: свободен только {free}. Если под {tubes} имеется в виду он, одна сварка останется без света. Проверьте номера в строках.',
  },
  TOO_MANY_TUBES: {
    de: 'Verwendet werden {count} Bündel, {cable} hat nur {tubes}. Bitte erhöhen Sie die Faserzahl.',
    ru: 'Используется модулей: {count}, а в кабеле {cable} их только {tubes}. Увеличьте число волокон.',
  },
  CABLE_ID_MISSING: {
    de: 'Dem Kabel {cable} fehlt eine eigene Kennung. Bitte tragen Sie sie zuerst im Blatt Cables ein.',
    ru: 'У кабеля {cable} нет своего идентификатора. Сначала укажите его на листе Cables.',
  },
  CABLE_ENDS_MISSING: {
    de: 'Bitte wählen Sie, wo {cable} beginnt und wo es endet.',
    ru: 'Укажите, где начинается и где заканчивается {cable}.',
  },
  CABLE_START_MISSING: {
    de: 'Bitte wählen Sie, wo {cable} beginnt.',
    ru: 'Укажите, где начинается {cable}.',
  },
  CABLE_END_MISSING: {
    de: 'Bitte wählen Sie, wo {cable} endet.',
    ru: 'Укажите, где заканчивается {cable}.',
  },
  CABLE_CLOSES_RING: {
    de: 'So würden die KVz zu einem Ring. Bitte lassen Sie {cable} an einem KVz enden, der noch nicht in der Kette steht.',
    ru: 'Так KVz замкнутся в кольцо. Завершите {cable} в KVz, которого ещё нет в цепочке.',
  },
  NEW_ENDPOINT_MISSING: {
    de: 'Bitte geben Sie dem neuen Objekt eine Nummer.',
    ru: 'Укажите номер нового объекта.',
  },
  SCHACHT_MISSING: {
    de: 'Bitte wählen Sie den Schacht, in dem die neue Muffe liegt.',
    ru: 'Выберите колодец, в котором находится новая муфта.',
  },
  POP_DEFINED: {
    de: '{pop} festgelegt, verknüpfte Kabel: {count}',
    ru: '{pop} задан, связано кабелей: {count}',
  },
  POP_EXISTS: {
    de: 'Ein Projekt hat genau einen PoP/MFG. Bitte wählen Sie {pop}.',
    ru: 'В проекте может быть только один PoP/MFG. Выберите {pop}.',
  },
  POP_UNDEFINED: {
    de: 'Bitte legen Sie zuerst den PoP/MFG fest.',
    ru: 'Сначала задайте PoP/MFG.',
  },
  SEVERAL_POPS: {
    de: 'Die Datei nennt mehrere PoP/MFG. Ein Projekt hat genau einen. Bitte teilen Sie die Datei auf.',
    ru: 'В файле несколько PoP/MFG. В проекте может быть только один. Разделите файл.',
  },
  ACTION_IMPOSSIBLE: { de: 'So lässt sich das nicht speichern.', ru: 'Так сохранить нельзя.' },
  STREET_MISSING: {
    de: 'Bitte geben Sie auch die Straße an.',
    ru: 'Укажите также улицу.',
  },
  NOTHING_CHANGED: {
    de: 'Das steht schon so im Entwurf. Bitte ändern Sie zuerst eine Angabe.',
    ru: 'В черновике уже так. Сначала измените хотя бы одно значение.',
  },
  OVERWRITE_UNCONFIRMED: {
    de: 'Das ändert Zuweisungen, die schon bestätigt sind. Bitte bestätigen Sie auch diese Änderung.',
    ru: 'Это изменит уже подтверждённые назначения. Подтвердите и это изменение.',
  },
  FACT_CHANGED: { de: '{fact} (bisher {was})', ru: '{fact} (ранее {was})' },
  ROW_DROPPED: { de: '{what}: entfällt', ru: '{what}: удаляется' },
  CONNECTION_DROPPED: {
    de: '{cable}: überzählige Verbindung entfällt ({route})',
    ru: '{cable}: лишнее соединение удаляется ({route})',
  },
  FURTHER_LINES: { de: 'Dazu weitere: {count}', ru: 'И ещё: {count}' },
  OPEN_AFTERWARDS: { de: 'Danach noch zu klären: {issue}', ru: 'Останется решить: {issue}' },
} as const satisfies Record<string, Readonly<Record<Language, string>>>;

/**
 * Follows the table's keys, so a new entry is accepted as a code without a second list to
 * maintain. This relies on `as const satisfies` above: it checks that every entry has both
 * languages, yet keeps the exact keys, whereas annotating the table as a `Record<string, …>` would
 * widen this type to any string. The check ends at compile time. If a key is renamed or removed, a
 * sentence stored earlier under the old code finds no entry, and writing it throws, so keys need
 * to outlive the code that creates them.
 */
export type SentenceCode = keyof typeof texts;

/** Stored as a code, since other users may read it in another language. */
export interface Sentence {
  /**
   * Decides which values the sentence needs, namely the names in braces in its templates.
   * CELL_CORRECTED, for instance, takes `sheet`, `row` and `column`, while EVS_COMPLETE takes
   * none. The German and Russian templates of a code have to use the same names, since both are
   * filled from the same values. Rewording a template also changes how sentences stored earlier
   * read, because only the code was kept.
   */
  readonly code: SentenceCode;
  /**
   * Keyed by the names without their braces. The type doesn't link these keys to the code, so a
   * misspelt or forgotten name still compiles and only shows up as a dash in the text. Values go
   * into both languages unchanged: a German word passed here would also appear in the Russian
   * sentence. They suit names, ids and counts, which read the same in either. Templates without
   * braces can leave the field out.
   */
  readonly values?: Readonly<Record<string, string | number>>;
}

/**
 * Picks the template by code and then by language, and fills it in. With the code ROW_ADDED and
 * the values `sheet: 'KVz'` and `row: 12`, 'de' gives "KVz: Zeile 12 hinzugefügt" and 'ru' gives
 * "KVz: добавлена строка 12". The default for `values` covers sentences stored without any;
 * otherwise, looking up a name in a template with braces would throw. It replaces undefined only,
 * not null. The result is plain text in one language, so a sentence that is to stand inside
 * another must be written first and passed as a value.
 */
export function writeSentence(language: Language, { code, values = {} }: Sentence): string {
  // The `g` flag replaces every placeholder, not just the first. Names may consist only of ASCII
  // letters, digits and underscores; anything else in braces would stay in the text as it is.
  // Using a function rather than a replacement string matters, since a value containing `$&` is
  // then inserted literally. Inserted text isn't searched again, so a value that itself contains
  // `{count}` keeps it. `??` puts the dash only for a missing or null value: a count of 0 is
  // written as "0" and an empty text stays empty, where `||` would turn both into dashes. Surplus
  // values are ignored.
  return texts[code][language].replace(/\{(\w+)\}/g, (_, name) => String(values[name] ?? '—'));
}
