export type IssueLanguage = 'de' | 'ru';
type Values = Readonly<Record<string, string | number>>;

/** What is wrong, by code. Names in braces are filled in; sheet, row and column stand before the text. */
const texts = {
  VALUE_MISSING: {
    de: 'Die Angabe fehlt. Bitte tragen Sie sie ein.',
    ru: 'Значение не указано. Заполните ячейку.',
  },
  VALUE_REPEATED: {
    de: '„{value}“ steht weiter oben schon einmal. Bitte geben Sie jedem Eintrag eine eigene Bezeichnung.',
    ru: '«{value}» уже встречается выше. Дайте каждой записи собственное обозначение.',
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
    de: '„{value}“ ist keine gültige Zahl. Bitte tragen Sie eine Zahl ab {smallest} ohne Einheit ein.',
    ru: '«{value}» — недопустимое число. Укажите число не меньше {smallest} без единиц измерения.',
  },
  REFERENCE_NOT_FOUND: {
    de: '„{value}“ gibt es im Blatt {target} nicht. Bitte korrigieren Sie den Verweis oder ergänzen Sie dort die Zeile.',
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
  INVALID_CABLE_ENDPOINTS: {
    de: 'Für dieses Kabel fehlt die Zeile im Blatt Connections. Bitte tragen Sie dort ein, wo es beginnt und endet.',
    ru: 'Для этого кабеля нет строки на листе Connections. Укажите там, где он начинается и заканчивается.',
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
  KVZ_WITHOUT_CABLE: {
    de: 'Zu diesem KVz führt kein Kabel. Bitte ergänzen Sie im Blatt Connections die Verbindung, die hier endet.',
    ru: 'К этому KVz не подведён кабель. Добавьте на листе Connections соединение, которое здесь заканчивается.',
  },
  KVZ_LOOP_BROKEN_CONTINUITY: {
    de: 'Der KVz, von dem dieses Kabel weiterführt, hat selbst keine Zuleitung. Bitte ergänzen Sie im Blatt Connections das Kabel, das ihn speist.',
    ru: 'К KVz, от которого идёт этот кабель, самому ничего не подведено. Добавьте на листе Connections питающий его кабель.',
  },
  KVZ_LOOP_CYCLE_DETECTED: {
    de: 'Dieses Kabel schließt die KVz zu einem Ring. Bitte lassen Sie es an einem KVz enden, der noch nicht in der Kette steht.',
    ru: 'Этот кабель замыкает KVz в кольцо. Завершите его в KVz, которого ещё нет в цепочке.',
  },
  MULTIPLE_POP_NOT_SUPPORTED: {
    de: 'Das Projekt hat mehrere PoP/MFG. Unterstützt wird genau einer.',
    ru: 'В проекте несколько PoP/MFG. Поддерживается ровно один.',
  },
  SOURCE_POP_REVIEW_REQUIRED: {
    de: 'Der PoP/MFG ist zur Prüfung vorgemerkt. Bitte prüfen Sie ihn und tragen Sie danach CONFIRMED ein.',
    ru: 'PoP/MFG отмечен для проверки. Проверьте его и затем укажите CONFIRMED.',
  },
  POP_REFERENCE_NOT_FOUND: {
    de: '„{value}“ gibt es im Blatt PoP nicht. Bitte ergänzen Sie dort die Zeile oder ordnen Sie den Verweis in der Vorschau einem Knoten zu.',
    ru: '«{value}» отсутствует на листе PoP. Добавьте там строку или свяжите ссылку с узлом в предпросмотре.',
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
