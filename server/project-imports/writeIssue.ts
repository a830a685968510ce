/*
 * Turns an issue code and its values into a German or Russian message for users. The type and the
 * list of the codes are both derived from the table of texts. A message is built in two passes
 * over its template: the first settles the optional parts, the second fills in the values. If a
 * place is given, its sheet, rows and column go in front, followed by a colon. withoutPlace takes
 * that beginning off again by its wording alone, so its pattern and the words for places must
 * change together. Nothing is kept between calls.
 */
import { listNumbers, sortNumbers } from './listNumbers.ts';

/**
 * The table below is checked against a record with this type as its key, so every code needs a
 * text in each language. A further language therefore fails type checking until all messages are
 * translated. It also needs its own entry in placeWords, and its word for a sheet in the pattern
 * of withoutPlace, which no type checks.
 */
export type IssueLanguage = 'de' | 'ru';
/**
 * Maps the names in braces to what replaces them. The keys are plain strings, so the compiler
 * doesn't notice a misspelt or forgotten name: it shows only in the message, as a dash or as a
 * part in brackets that is left out. Numbers are written without separators of thousands, so 1200
 * stays "1200".
 */
type Values = Readonly<Record<string, string | number>>;

/**
 * Messages by issue code. Names in braces are replaced by values, and text in brackets is omitted if its value is
 * missing. Sheet, row and column are added in front.
 */
const texts = {
  VALUE_MISSING: {
    de: 'Die Angabe fehlt.[ Andere Zeilen nennen {lost}, aber so heißt hier keine.] Bitte tragen Sie sie ein.',
    ru: 'Значение не указано.[ Другие строки ссылаются на {lost}, но здесь такой нет.] Заполните ячейку.',
  },
  ADDRESS_MISSING: {
    de: 'Die Adresse fehlt. Bitte tragen Sie Straße und Hausnummer ein.',
    ru: 'Адрес не указан. Укажите улицу и номер дома.',
  },
  VALUE_REPEATED: {
    de: '„{value}“ steht weiter oben schon einmal[, in Zeile {first}].[ Andere Zeilen nennen {lost}, aber so heißt hier keine.] Bitte geben Sie jedem Eintrag eine eigene Bezeichnung.',
    ru: '«{value}» уже встречается выше[, в строке {first}].[ Другие строки ссылаются на {lost}, но здесь такой нет.] Дайте каждой записи собственное обозначение.',
  },
  VALUE_TOO_LONG: {
    de: 'Der Text ist zu lang. Bitte kürzen Sie ihn auf höchstens {longest} Zeichen.',
    ru: 'Слишком длинный текст. Сократите его до {longest} символов.',
  },
  VALUE_UNKNOWN: {
    de: '„{value}“ ist hier nicht vorgesehen. Möglich sind: {choices}.',
    ru: 'Значение «{value}» здесь недопустимо. Возможны: {choices}.',
  },
  NUMBER_UNREADABLE: {
    de: '„{value}“ ist keine gültige Zahl. Bitte tragen Sie eine ganze Zahl ab {smallest} ohne Einheit ein.',
    ru: '«{value}» — недопустимое число. Укажите целое число не меньше {smallest} без единиц измерения.',
  },
  NUMBER_AMBIGUOUS: {
    de: '„{value}“ kann {whole} oder {decimal} heißen. Bitte tragen Sie ein, was gemeint ist.',
    ru: '«{value}» может означать {whole} или {decimal}. Укажите, что имеется в виду.',
  },
  NUMBER_SHARED: {
    de: '„{value}“ steht in einer verbundenen Zelle ({cells}) und kann für jede ihrer Zeilen gelten oder für alle zusammen. Bitte tragen Sie ein, was für diese Zeile gilt.',
    ru: '«{value}» стоит в объединённой ячейке ({cells}): это может относиться к каждой её строке или ко всем вместе. Укажите значение для этой строки.',
  },
  DATE_FOR_NAME: {
    de: 'Hier steht ein Datum, das die Tabellenkalkulation wohl aus einer Bezeichnung wie „1-2“ gemacht hat. Bitte tragen Sie ein, was hier stehen soll.',
    ru: 'Здесь стоит дата: табличная программа, видимо, сделала её из обозначения вроде «1-2». Укажите, что здесь должно быть.',
  },
  DITTO_MARK: {
    de: 'Hier steht nur „{value}“, darüber „{above}“. Bitte tragen Sie ein, was hier gelten soll.',
    ru: 'Здесь только «{value}», а выше — «{above}». Укажите, что должно быть здесь.',
  },
  ERROR_VALUE: {
    de: '„{value}“ ist eine Fehlermeldung der Tabellenkalkulation, keine Angabe. Bitte tragen Sie ein, was hier stehen soll.',
    ru: '«{value}» — сообщение об ошибке табличной программы, а не значение. Укажите, что здесь должно быть.',
  },
  ERROR_ROWS: {
    de: 'Hier stehen nur Fehlermeldungen der Tabellenkalkulation. Bitte tragen Sie die Angaben ein, oder löschen Sie die Zeilen in der Datei und laden Sie sie noch einmal hoch.',
    ru: 'Здесь только сообщения об ошибках табличной программы. Укажите нужные значения либо удалите эти строки в файле и загрузите его ещё раз.',
  },
  ROWS_STRUCK: {
    de: 'Was hier steht, ist in der Datei durchgestrichen, kommt aber ins Projekt. Bitte löschen Sie in der Datei, was nicht mehr gebaut wird, und laden Sie sie noch einmal hoch.',
    ru: 'Этот текст в файле зачёркнут, но в проект всё равно попадёт. Удалите в файле то, что больше не строится, и загрузите его ещё раз.',
  },
  PROJECT_REPEATED: {
    de: 'Das Projekt steht schon in Zeile {first}. Bitte löschen Sie in der Datei die Zeilen, die nicht gelten sollen, und laden Sie sie noch einmal hoch.',
    ru: 'Проект уже указан в строке {first}. Удалите в файле лишние строки и загрузите его ещё раз.',
  },
  REFERENCE_NOT_FOUND: {
    de: '„{value}“ gibt es im Blatt {target} nicht. Bitte korrigieren Sie den Verweis, oder ergänzen Sie dort die Zeile.',
    ru: '«{value}» отсутствует на листе {target}. Исправьте ссылку или добавьте там строку.',
  },
  REZIZ_COUNT_UNREADABLE: {
    de: '„{value}“ ist keine gültige Faserzahl. Ein Kabel hat volle Bündel zu 12 Fasern, also 12, 24, 36 und so weiter.',
    ru: '«{value}» — недопустимое число волокон. В кабеле только полные модули по 12 волокон: 12, 24, 36 и так далее.',
  },
  UNKNOWN_CABLE_COLOR: {
    de: 'Die Kabelfarbe „{value}“ ist nicht bekannt. Möglich sind: {choices}.',
    ru: 'Неизвестный цвет кабеля «{value}». Возможны: {choices}.',
  },
  UNKNOWN_MICRODUCT_COLOR: {
    de: 'Die Rohrfarbe „{value}“ ist nicht bekannt. Möglich sind: {choices}.',
    ru: 'Неизвестный цвет трубки «{value}». Возможны: {choices}.',
  },
  CONDUIT_NO_MICRODUCT_COLOR: {
    de: 'Für das Schutzrohr ist keine Rohrfarbe angegeben. Es wird ohne Farbe angelegt.',
    ru: 'Для защитной трубы не указан цвет трубки. Она будет создана без цвета.',
  },
  MICRODUCT_MISMATCH: {
    de: '„{value}“ widerspricht der Spalte MicroductSpec („{spec}“). Bitte korrigieren Sie, was nicht stimmt.',
    ru: '«{value}» противоречит столбцу MicroductSpec («{spec}»). Исправьте то, что неверно.',
  },
  CABLE_IDENTIFIER_TOO_LONG: {
    de: 'Die Kabelkennung ist zu lang. Bitte kürzen Sie sie hier und überall, wo sie steht, auf höchstens {longest} Zeichen.',
    ru: 'Слишком длинный идентификатор кабеля. Сократите его до {longest} символов здесь и везде, где он указан.',
  },
  INVALID_CABLE_ENDPOINTS: {
    de: 'Es fehlt, wo dieses Kabel beginnt oder endet. Bitte ergänzen Sie es im Blatt Connections.',
    ru: 'Не указано, где этот кабель начинается или заканчивается. Укажите это на листе Connections.',
  },
  AMBIGUOUS_CABLE_CONNECTION: {
    de: 'Das Kabel „{value}“ hat weiter oben schon eine Verbindung. Bitte lassen Sie nur eine Zeile je Kabel stehen.',
    ru: 'Для кабеля «{value}» выше уже указано соединение. Оставьте по одной строке на кабель.',
  },
  INVALID_CONNECTION_ORIENTATION: {
    de: 'So kann kein Kabel verlaufen. Bitte geben Sie zwei verschiedene Punkte an, höchstens einer davon ein PoP/MFG.',
    ru: 'Так кабель проходить не может. Укажите две разные точки, из них не более одной PoP/MFG.',
  },
  REVERSED_CONNECTION_ORIENTATION: {
    de: 'Start und Ziel sind vertauscht. Ein Kabel beginnt auf der Seite des PoP/MFG. Bitte tauschen Sie From und To.',
    ru: 'Начало и конец перепутаны. Кабель начинается со стороны PoP/MFG. Поменяйте местами From и To.',
  },
  CONNECTION_TYPE_MISMATCH: {
    de: '„{value}“ passt nicht zu Start und Ziel. Richtig ist hier {expected}.',
    ru: '«{value}» не соответствует началу и концу. Здесь правильно {expected}.',
  },
  SOURCE_CONNECTION_REVIEW_REQUIRED: {
    de: 'Die Verbindung ist zur Prüfung vorgemerkt. Bitte prüfen Sie sie und tragen Sie danach CONFIRMED ein.',
    ru: 'Соединение отмечено для проверки. Проверьте его и затем укажите CONFIRMED.',
  },
  TRANSIT_MUFFE_DETECTED: {
    de: 'Transitmuffe: Ihre Bündel laufen zur nächsten Muffe weiter.',
    ru: 'Транзитная муфта: её модули идут дальше, к следующей муфте.',
  },
  SHEET_MISSING: {
    de: 'Das Blatt {sheet} fehlt in der Datei, oder es hat keine Spaltenköpfe. Bitte ergänzen Sie es und laden Sie die Datei noch einmal hoch, oder fügen Sie seine Zeilen unter „Zeilen der Quelldatei“ hinzu.',
    ru: 'В файле нет листа {sheet}, или на нём нет заголовков столбцов. Добавьте его и загрузите файл ещё раз либо добавьте его строки в разделе «Строки исходного файла».',
  },
  SHEET_LEFT_OUT: {
    de: 'Das Blatt {name} ist aufgebaut wie {sheet}, wurde aber nicht gelesen. Bitte übertragen Sie ins Blatt {sheet}, was davon ins Projekt soll, und laden Sie die Datei noch einmal hoch.',
    ru: 'Лист {name} устроен как {sheet}, но не прочитан. Перенесите на лист {sheet} всё, что должно попасть в проект, и загрузите файл ещё раз.',
  },
  SHEETS_UNREAD: {
    de: 'Diese Blätter wurden nicht gelesen: {names}. Sie kommen nicht ins Projekt.',
    ru: 'Эти листы не прочитаны: {names}. В проект они не попадут.',
  },
  COLUMN_MISSING: {
    de: 'Diese Spalte fehlt in der Datei. Bitte ergänzen Sie sie und laden Sie die Datei noch einmal hoch, oder tragen Sie die Werte hier ein.',
    ru: 'В файле нет этого столбца. Добавьте его и загрузите файл ещё раз либо укажите значения здесь.',
  },
  COLUMNS_UNKNOWN: {
    de: 'Im Blatt {sheet} werden diese Spalten nicht gelesen: {unknown}. Dafür fehlen: {missing}. Bitte prüfen Sie, ob nur die Namen anders sind.',
    ru: 'На листе {sheet} не читаются столбцы: {unknown}. При этом не хватает: {missing}. Проверьте, не отличаются ли только названия.',
  },
  COLUMNS_UNREAD: {
    de: 'Im Blatt {sheet} stehen Spalten, die die Vorlage nicht hat: {unknown}. Sie kommen nicht ins Projekt.',
    ru: 'На листе {sheet} есть столбцы, которых нет в шаблоне: {unknown}. В проект они не попадут.',
  },
  COMMENTS_UNREAD: {
    de: 'Kommentare an Zellen: {count} (Blatt {sheets}). Sie kommen nicht ins Projekt. Was davon wichtig ist, tragen Sie bitte in die Spalte Note ein.',
    ru: 'Примечания к ячейкам: {count} (лист {sheets}). В проект они не попадут. Важное перенесите в столбец Note.',
  },
  COLUMN_REPEATED: {
    de: 'Diese Spalte gibt es mehrmals, und hier mit verschiedenen Werten. Gelesen wird die linke. Bitte prüfen Sie, ob sie die richtige ist.',
    ru: 'Таких столбцов несколько, и значения в них здесь расходятся. Используется левый. Проверьте, тот ли это столбец.',
  },
  FORMULAS_WITHOUT_RESULT: {
    de: 'Hier steht eine Formel, deren Ergebnis nicht gespeichert ist. Sie gilt als leer. Bitte tragen Sie den Wert ein, oder speichern Sie die Datei in Excel und laden Sie sie noch einmal hoch.',
    ru: 'Здесь формула, результат которой не сохранён. Ячейка считается пустой. Укажите значение либо сохраните файл в Excel и загрузите его ещё раз.',
  },
  KVZ_WITHOUT_CABLE: {
    de: 'Zu diesem KVz führt kein Kabel. Bitte ergänzen Sie im Blatt Connections die Verbindung, die hier endet.',
    ru: 'К этому KVz не подведён кабель. Добавьте на листе Connections соединение, которое здесь заканчивается.',
  },
  HEADER_DETAIL_MISMATCH: {
    de: 'Der Plankopf nennt für diesen KVz {stated}, der Spleißplan bringt ihm {spliced}. Bitte korrigieren Sie den Kopf oder die Spleiße.',
    ru: 'В шапке плана для этого KVz указано {stated}, а по карте сварок к нему приходит {spliced}. Исправьте шапку или сварки.',
  },
  KVZ_LOOP_BROKEN_CONTINUITY: {
    de: 'Der KVz, von dem dieses Kabel weiterführt, hat selbst keine Zuleitung. Bitte ergänzen Sie im Blatt Connections das Kabel, das ihn speist.',
    ru: 'К KVz, от которого идёт этот кабель, самому ничего не подведено. Добавьте на листе Connections питающий его кабель.',
  },
  KVZ_LOOP_CYCLE_DETECTED: {
    de: 'Dieses Kabel schließt die KVz zu einem Ring. Bitte lassen Sie es an einem KVz enden, der noch nicht in der Kette steht.',
    ru: 'Этот кабель замыкает KVz в кольцо. Завершите его в KVz, которого ещё нет в цепочке.',
  },
  UNKNOWN_SPLICE_STATUS: {
    de: '„{value}“ ist hier nicht vorgesehen. Möglich sind: {choices}.',
    ru: 'Значение «{value}» здесь недопустимо. Возможны: {choices}.',
  },
  EVS_HK_BD_OUT_OF_RANGE: {
    de: '{cable} endet bei {last}. Bitte korrigieren Sie die Nummer hier oder die Faserzahl im Blatt Cables.',
    ru: 'Последний модуль кабеля {cable} — {last}. Исправьте номер здесь или число волокон на листе Cables.',
  },
  CABLE_NOT_AT_PLACE: {
    de: '{cable} beginnt und endet nicht an {place}. Bitte korrigieren Sie diese Zeile oder die Verbindung im Blatt Connections.',
    ru: '{cable} не начинается и не заканчивается в {place}. Исправьте эту строку или соединение на листе Connections.',
  },
  TUBE_USED_TWICE: {
    de: '{tube} von {cable} ist weiter oben schon vergeben. Bitte korrigieren Sie die Nummer, oder lassen Sie nur eine der Zeilen stehen.',
    ru: '{tube} кабеля {cable} уже занят выше. Исправьте номер или оставьте только одну из строк.',
  },
  SPLICE_LEADS_NOWHERE: {
    de: 'Gespleißt wird von einem Kabel, das hier ankommt, auf eines, das weiterführt. Bitte korrigieren Sie die Kabel dieser Zeile.',
    ru: 'Сварка ведёт с приходящего кабеля на уходящий дальше. Исправьте кабели в этой строке.',
  },
  SPLICE_KVZ_MISMATCH: {
    de: '{cable} führt nicht zum KVz „{value}“. Bitte korrigieren Sie den KVz oder das abgehende Kabel.',
    ru: '{cable} не ведёт к KVz «{value}». Исправьте KVz или исходящий кабель.',
  },
  SOURCE_SPLICE_REVIEW_REQUIRED: {
    de: 'Der Spleiß ist zur Prüfung vorgemerkt. Bitte prüfen Sie ihn und tragen Sie danach CONFIRMED ein.',
    ru: 'Сварка отмечена для проверки. Проверьте её и затем укажите CONFIRMED.',
  },
  HOUSE_DROP_NO_OUTGOING_CABLE: {
    de: 'Von {muffe} geht es ohne weiteres Kabel direkt in die Häuser. Bitte prüfen Sie, ob das so geplant ist.',
    ru: 'Из {muffe} волокна идут прямо в дома, без отдельного кабеля. Проверьте, что так и задумано.',
  },
  UNALLOCATED_TUBE: {
    de: 'Für {place} fehlt, was mit {tubes} von {cable} geschieht. Bitte ergänzen Sie die Zeilen im Blatt {sheet}, gespleißt oder als Reserve.',
    ru: 'Для {place} не указано, что делать с {tubes} кабеля {cable}. Добавьте строки на листе {sheet}: сварка или резерв.',
  },
  SOURCE_EVS_REVIEW_REQUIRED: {
    de: 'Die EVS-Position ist zur Prüfung vorgemerkt. Bitte prüfen Sie sie und tragen Sie danach CONFIRMED ein.',
    ru: 'Позиция EVS отмечена для проверки. Проверьте её и затем укажите CONFIRMED.',
  },
  SOURCE_UNASSIGNED_TUBE: {
    de: 'Für dieses Bd ist noch nichts entschieden. Bitte tragen Sie eine EVS-Position ein, oder CONFIRMED, wenn es Reserve bleibt.',
    ru: 'По этому Bd ещё нет решения. Укажите позицию EVS или CONFIRMED, если он остаётся в резерве.',
  },
  ACTIVE_SPLICE_MISSING_POP_EVS: {
    de: 'Die EVS-Position ist unvollständig. Bitte ergänzen Sie EVS, Kassette und Position, oder lassen Sie sie leer und tragen Sie RESERVE ein.',
    ru: 'Позиция EVS указана не полностью. Укажите EVS, кассету и позицию либо оставьте их пустыми и укажите RESERVE.',
  },
  DUPLICATE_EVS_POSITION: {
    de: 'EVS {evs}, Kassette {cassette}, Position {position} ist schon in Zeile {other} vergeben. Bitte geben Sie diesem Bd eine freie Position.',
    ru: 'EVS {evs}, кассета {cassette}, позиция {position} уже занята в строке {other}. Укажите для этого Bd свободную позицию.',
  },
  AMBIGUOUS_EVS_VALUE: {
    de: '„{value}“ widerspricht den anderen Angaben der Zeile. Nach ihnen wäre es {expected}. Bitte korrigieren Sie, was nicht stimmt.',
    ru: '«{value}» противоречит другим данным строки. По ним здесь должно быть {expected}. Исправьте то, что неверно.',
  },
  EVS_LOCAL_CASSETTE_FIBERS: {
    de: 'Die Fasern sind je Kassette gezählt, nicht von 1 bis 72 durch die ganze EVS. Es gelten Kassette und Position.',
    ru: 'Волокна посчитаны внутри кассеты, а не от 1 до 72 по всему EVS. Действуют кассета и позиция.',
  },
  MULTIPLE_POP_NOT_SUPPORTED: {
    de: 'Ein Projekt hat genau einen PoP/MFG, und er steht schon weiter oben. Bitte teilen Sie die Datei je PoP auf.',
    ru: 'В проекте ровно один PoP/MFG, и он уже указан выше. Разделите файл по PoP.',
  },
  SOURCE_POP_REVIEW_REQUIRED: {
    de: 'Der PoP/MFG ist zur Prüfung vorgemerkt. Bitte prüfen Sie ihn und tragen Sie danach CONFIRMED ein.',
    ru: 'PoP/MFG отмечен для проверки. Проверьте его и затем укажите CONFIRMED.',
  },
  POP_REFERENCE_NOT_FOUND: {
    de: '„{value}“ gibt es im Blatt PoP nicht. Bitte korrigieren Sie den Verweis, ergänzen Sie dort die Zeile, oder ordnen Sie ihn in der Vorschau einem Knoten zu.',
    ru: '«{value}» отсутствует на листе PoP. Исправьте ссылку, свяжите её с узлом в предпросмотре или добавьте строку на этот лист.',
  },
  POP_REVIEW_RECONFIRM_REQUIRED: {
    de: 'Bitte bestätigen Sie „{name}“ in der Vorschau unter „PoP/MFG-Knoten prüfen“.',
    ru: 'Подтвердите «{name}» в предпросмотре, в разделе «Проверка узлов PoP/MFG».',
  },
  RECORD_REFUSED: {
    de: 'Das Projekt hat diesen Eintrag abgelehnt ({code}). Bitte prüfen Sie ihn in der Quelle.',
    ru: 'Проект отклонил эту запись ({code}). Проверьте её в источнике.',
  },
} as const satisfies Record<string, Readonly<Record<IssueLanguage, string>>>;

/**
 * Follows the keys of the table, so a new entry there is enough for writeIssue to accept its code.
 * This works because the table is declared with "satisfies": annotating it as a record with string
 * keys would check the texts as well, but would widen this type to any string.
 */
export type IssueCode = keyof typeof texts;
/**
 * Has the order of the table. Object.keys returns plain strings as far as the compiler knows,
 * hence the cast, which holds because the table is a literal whose keys are exactly the codes.
 * writeIssue.test.ts goes through this list, so a new code also needs a name in the German and in
 * the Russian translations.
 */
export const issueCodes = Object.keys(texts) as IssueCode[];

/**
 * The word for a sheet opens the message, while those for rows follow a comma, which is why the
 * Russian ones are in lower case. The last word stands between the listed ranges and the number of
 * rows that are left out. withoutPlace repeats both words for a sheet in its pattern: if one is
 * changed only here, the place stays in the message.
 */
const placeWords = {
  de: { sheet: 'Blatt', row: 'Zeile', rows: 'Zeilen', more: 'und weitere' },
  ru: { sheet: 'Лист', row: 'строка', rows: 'строки', more: 'и ещё' },
};

/**
 * Covers a single sheet and at most one of its columns, but several rows, so that one message can
 * stand for a whole block of them. It isn't exported: callers pass any object of this shape.
 */
interface Place {
  /**
   * Written as it stands. It must not contain a colon followed by a space, since withoutPlace
   * takes the first one as the end of the place: of "Blatt A: B, Zeile 2: …" it would leave "B,
   * Zeile 2: …". Excel doesn't allow colons in the names of sheets.
   */
  readonly sheet: string;
  /**
   * Needs at least one number, because writePlace writes the word for a row in any case. The order
   * doesn't matter, as the numbers are sorted before they are listed.
   */
  readonly rows: readonly number[];
  /**
   * Without a column, the place ends after the rows, as in "Blatt KVz, Zeile 4".
   */
  readonly column?: string;
}

/** Returns the message of an issue. It names sheet and row as well, since some screens show nothing else. */
export function writeIssue(language: IssueLanguage, code: IssueCode, values: Values, place?: Place): string {
  // Brackets are settled first, while the names in them are still there to be looked up; once the
  // values were filled in, the first pattern would no longer match, and the brackets would stay in
  // the message. Each pair of brackets should contain one name, since only the last one in it is
  // tested. VALUE_REPEATED with a first row of 3 but no lost ids keeps ", in Zeile 3" and drops
  // the sentence about other rows. Only undefined counts as missing: 0 and an empty text are
  // filled in. Functions do the replacing, so a "$" in a value has no special meaning.
  const text = texts[code][language]
    .replace(/\[([^\]]*\{(\w+)\}[^\]]*)\]/g, (_, part, name) => (values[name] === undefined ? '' : part))
    .replace(/\{(\w+)\}/g, (_, name) => String(values[name] ?? '—'));
  // Without a place, the message starts directly with its text, for issues that belong to no
  // single row or for screens that show the place themselves. The colon and the space are the mark
  // by which withoutPlace finds the end of the place, so neither can be changed here alone.
  return place === undefined ? text : `${writePlace(language, place)}: ${text}`;
}

/** Describes a place: "Blatt SpliceMap, Zeilen 4–7, IncomingCableId". */
export function writePlace(language: IssueLanguage, { sheet, rows: named, column }: Place): string {
  // Only these words depend on the language. The names of sheets and columns are the same in both,
  // since they have to match what stands in the workbook.
  const words = placeWords[language];
  // Sorted before anything else, because listRows finds out how many rows it has already named
  // from the position of a number in this list.
  const rows = sortNumbers(named);
  // The number of rows decides between singular and plural, not the number of ranges: the rows 4,
  // 5, 6 and 7 make a single range, but are still "Zeilen 4–7", while row 4 alone is "Zeile 4".
  const numbers = `${rows.length > 1 ? words.rows : words.row} ${listRows(rows, words.more)}`;
  // The filter drops a column that is undefined or empty, which would otherwise leave a comma at
  // the end. The other two parts always contain at least their word, so they are never dropped.
  return [`${words.sheet} ${sheet}`, numbers, column].filter(Boolean).join(', ');
}

/** Removes the place from the beginning of a message. */
export function withoutPlace(message: string): string {
  // The question mark makes the match end at the first colon with a space. Many texts have another
  // one further on: in "Blatt KVz, Zeile 1: Im Blatt KVz stehen Spalten, die die Vorlage nicht
  // hat: Foto." a greedy match would leave only "Foto.". A message without a place is returned
  // unchanged. The Russian text of SHEET_LEFT_OUT begins with the word for a sheet even then, but
  // has no such colon of its own, so it stays whole too.
  return message.replace(/^(Blatt|Лист) .+?: /, '');
}

/**
 * Counts ranges, not rows: a block of several hundred consecutive rows takes up only one of them,
 * whereas scattered rows use up the limit quickly.
 */
const MOST_RANGES = 8;

/** Lists rows, and only counts the last ones if there are many: "2, 4, 6–9 und weitere 31". */
function listRows(rows: readonly number[], more: string): string {
  // Relies on listNumbers putting a comma and a space between ranges. With any other separator,
  // the whole list would count as one range and never be shortened.
  const ranges = listNumbers(rows).split(', ');
  // Takes the first range that no longer fits, at index 8, and reads the row with which it starts:
  // parseInt stops at the dash, so "18–20" gives 18. With eight ranges or fewer there is none, and
  // the empty text gives NaN.
  const next = Number.parseInt(ranges[MOST_RANGES] ?? '', 10);
  // NaN means that everything fits, so the list is returned in full.
  if (Number.isNaN(next)) return ranges.join(', ');
  // The position of that row equals the number of rows listed before it, and the rest are counted
  // one by one, not as ranges. For the rows 2, 4, 6, 8, 10, 12, 14, 16, 18, 19, 20 and 22, the
  // ninth range starts with 18 at position 8. Of the 12 rows 4 are left, so the German text ends
  // with "16 und weitere 4". This holds only if the rows are in ascending order, which writePlace
  // sees to.
  return `${ranges.slice(0, MOST_RANGES).join(', ')} ${more} ${rows.length - rows.indexOf(next)}`;
}
