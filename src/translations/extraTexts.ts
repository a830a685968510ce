/** Texts that screens ask for and the catalogues lack. */
export const germanExtras = {
  auditFields: {
    assigneeId: 'Ausführende Person',
    cableDrumId: 'Kabeltrommel',
    completed: 'Erledigt',
    connectionsConfirmed: 'Verbindungen bestätigt',
    endA: 'Ende A',
    endB: 'Ende B',
    installationCompleted: 'Montage abgeschlossen',
    legacySpliced: 'Gespleißt',
  },
  deviceOffline: {
    notLoaded:
      'Dazu ist auf diesem Gerät nichts gespeichert. Mit Netzwerk erscheint hier, was es im Projekt gibt.',
  },
  documents: {
    pictureLeftOut:
      'Ein Bild auf dieser Seite ist für dieses Gerät zu groß oder beschädigt und fehlt deshalb hier.',
    references: {
      bundleId: 'Rohrverband',
      endAId: 'Bauwerk Ende A',
      endBId: 'Bauwerk Ende B',
      muffeId: 'Muffe',
      popId: 'PoP',
    },
    showOnPage: 'Auf Seite {{page}} zeigen',
  },
  editing: {
    manuallyCorrected: 'Manuell korrigiert',
    objects: { CableContinuity: 'Kabelkontinuität', SpliceReserve: 'Reserve' },
  },
  errors: { NOT_SAVED_IN_TRASH: 'Nicht gespeichert: Das Projekt liegt im Papierkorb.' },
  muffeSplice: { refused: 'Vom Server nicht übernommen', takeBack: 'Zurücknehmen' },
  network: { muffen: 'Muffen', schachts: 'Schächte' },
  offlineField: {
    cablePlace: 'Fotos und Kommentare gehören zu',
    cancelledTooLate: 'Verworfen, war aber schon unterwegs: Bitte am Objekt prüfen, ob es angekommen ist.',
    enterAgain: 'Neu erfassen: {{name}}',
  },
  offlineNav: { backToFieldWork: 'Zurück zur Feldarbeit' },
  place: { latitude: 'Breite', longitude: 'Länge' },
  planningFlow: {
    arrivesDark: 'ohne Licht',
    errors: { NOT_SAVED_IN_TRASH: 'Nicht gespeichert: Das Projekt liegt im Papierkorb.' },
    giveUp: 'Belegte Bd am KVz aufgeben?',
    givenUp: 'Der KVz nutzt sie dann nicht mehr, und ihre Spleiße führen ins Leere:',
    isTrunk:
      'Dieses Kabel ist hier Hauptkabel. Soll es weiterführen, entfernen Sie zuerst diese Zuordnungen.',
    keptAt: 'Reserve bei {{place}}',
    takeAllOut: 'Alle {{count}} aus dem Entwurf entfernen',
    takeFromReserve: 'Aus der Reserve zuordnen ({{count}})',
    takeOut: 'Aus dem Entwurf entfernen',
    ticksWait: 'Angekreuzte HK-Bd sind noch nicht zugeordnet und fehlen im Plan: {{places}}',
    unlit: 'So bleiben ohne Licht:',
    unlitCount: '{{count}} ohne Licht',
  },
  popCheckbox: { restart: 'Dieses Kabel neu planen' },
  projectImport: {
    excel: {
      issueCodes: {
        ADDRESS_MISSING: 'Adresse fehlt',
        CABLE_NOT_AT_PLACE: 'Kabel endet nicht an diesem Ort',
        FORMULAS_WITHOUT_RESULT: 'Formeln ohne Ergebnis',
        HEADER_DETAIL_MISMATCH: 'Plankopf und Spleißplan weichen ab',
        KVZ_WITHOUT_CABLE: 'KVz ohne Zuleitung',
        NUMBER_UNREADABLE: 'Zahl nicht lesbar',
        POP_REFERENCE_NOT_FOUND: 'Verweis auf unbekannten PoP',
        RECORD_REFUSED: 'Eintrag nicht übernommen',
        REFERENCE_NOT_FOUND: 'Verweis ohne Ziel',
        ERROR_VALUE: 'Fehlermeldung statt einer Angabe',
        REZIZ_COUNT_UNREADABLE: 'Ungültige Faserzahl',
        SPLICE_LEADS_NOWHERE: 'Spleiß ohne Ziel',
        TUBE_USED_TWICE: 'Modul doppelt verwendet',
        NUMBER_AMBIGUOUS: 'Zahl nicht eindeutig',
        UNKNOWN_CABLE_COLOR: 'Unbekannte Kabelfarbe',
        VALUE_MISSING: 'Angabe fehlt',
        PROJECT_REPEATED: 'Mehrere Zeilen für das Projekt',
        VALUE_REPEATED: 'Bezeichnung doppelt vergeben',
        VALUE_TOO_LONG: 'Text zu lang',
        VALUE_UNKNOWN: 'Unbekannter Wert',
      },
    },
    upload: { dropHintPdf: 'Datei hierher ziehen oder unten auswählen (.pdf)' },
    validation: {
      allowSeparateCopyLabel: 'Als eigenes neues Projekt anlegen',
      separateProjectNameExample: 'Z. B.: Faserkonzept Lindenhof 2.1 (Kopie)',
      separateProjectNameLabel: 'Name des neuen Projekts',
    },
  },
  reziz: {
    cableNumber: 'Kabel Nr. {{number}}',
    secondCable:
      'Zwischen diesen Punkten liegt schon ein Kabel. Monteure unterscheiden die Kabel nur an Farbe oder Bezeichnung.',
  },
  routeTrace: { notLoaded: 'Nicht auf diesem Gerät', partlyLoaded: 'Teilweise auf diesem Gerät' },
  stage322: {
    discard: 'Ungespeicherte Prüfung verwerfen?',
    planNeeded:
      'Eine technische Änderung in Vorbereitung braucht diesen Plan. Zuerst anwenden oder verwerfen.',
  },
  topologyCad: { orphanZoneLoaded: 'Auf diesem Gerät ohne Kabelzuordnung' },
} as const;

export const russianExtras = {
  auditFields: {
    assigneeId: 'Исполнитель',
    cableDrumId: 'Барабан / Катушка',
    completed: 'Выполнено',
    connectionsConfirmed: 'Направления подтверждены',
    endA: 'Конец A',
    endB: 'Конец B',
    installationCompleted: 'Монтаж завершён',
    legacySpliced: 'Сварено',
  },
  deviceOffline: {
    notLoaded:
      'На этом устройстве об этом ничего не сохранено. При наличии сети здесь появится то, что есть в проекте.',
  },
  documents: {
    pictureLeftOut:
      'Изображение на этой странице слишком велико для этого устройства или повреждено, поэтому здесь его нет.',
    references: {
      bundleId: 'Пучок',
      endAId: 'Объект конца A',
      endBId: 'Объект конца B',
      muffeId: 'Муфта',
      popId: 'PoP',
    },
    showOnPage: 'Показать на странице {{page}}',
  },
  editing: {
    manuallyCorrected: 'Исправлено вручную',
    objects: { CableContinuity: 'Непрерывность кабеля', SpliceReserve: 'Резерв' },
  },
  errors: { NOT_SAVED_IN_TRASH: 'Не сохранено: проект находится в корзине.' },
  muffeSplice: { refused: 'Не принято сервером', takeBack: 'Отменить' },
  network: { muffen: 'Муфты', schachts: 'Колодцы' },
  offlineField: {
    cablePlace: 'Фото и комментарии относятся к',
    cancelledTooLate: 'Отменено, но отправка уже началась: проверьте на объекте, дошло ли действие.',
    enterAgain: 'Ввести заново: {{name}}',
  },
  offlineNav: { backToFieldWork: 'Назад к полевой работе' },
  place: { latitude: 'Широта', longitude: 'Долгота' },
  planningFlow: {
    arrivesDark: 'без света',
    errors: { NOT_SAVED_IN_TRASH: 'Не сохранено: проект находится в корзине.' },
    giveUp: 'Отказаться от занятых Bd в KVz?',
    givenUp: 'KVz больше не будет их использовать, и их сварки никуда не приведут:',
    isTrunk: 'Здесь этот кабель магистральный. Чтобы вести по нему дальше, сначала удалите эти назначения.',
    keptAt: 'в резерве: {{place}}',
    takeAllOut: 'Удалить из черновика все: {{count}}',
    takeFromReserve: 'Назначить из резерва ({{count}})',
    takeOut: 'Удалить из черновика',
    ticksWait: 'Отмеченные HK-Bd ещё не назначены, в плане их нет: {{places}}',
    unlit: 'Без света останутся:',
    unlitCount: 'без света: {{count}}',
  },
  popCheckbox: { restart: 'Спланировать кабель заново' },
  projectImport: {
    excel: {
      issueCodes: {
        ADDRESS_MISSING: 'Не указан адрес',
        CABLE_NOT_AT_PLACE: 'Кабель не заканчивается в этом месте',
        FORMULAS_WITHOUT_RESULT: 'Формулы без результата',
        HEADER_DETAIL_MISMATCH: 'Шапка плана расходится с картой сварки',
        KVZ_WITHOUT_CABLE: 'KVz без питающего кабеля',
        NUMBER_UNREADABLE: 'Нечитаемое число',
        POP_REFERENCE_NOT_FOUND: 'Ссылка на неизвестный PoP',
        RECORD_REFUSED: 'Запись не принята',
        REFERENCE_NOT_FOUND: 'Ссылка без цели',
        REZIZ_COUNT_UNREADABLE: 'Недопустимое число волокон',
        SPLICE_LEADS_NOWHERE: 'Сварка без цели',
        TUBE_USED_TWICE: 'Модуль использован дважды',
        UNKNOWN_CABLE_COLOR: 'Неизвестный цвет кабеля',
        VALUE_MISSING: 'Не указано значение',
        VALUE_REPEATED: 'Повторяющееся обозначение',
        ERROR_VALUE: 'Сообщение об ошибке вместо значения',
        VALUE_TOO_LONG: 'Слишком длинный текст',
        VALUE_UNKNOWN: 'Неизвестное значение',
      },
        NUMBER_AMBIGUOUS: 'Неоднозначное число',
    },
    upload: { dropHintPdf: 'Перетащите файл сюда или выберите ниже (.pdf)' },
        PROJECT_REPEATED: 'Несколько строк о проекте',
    validation: {
      allowSeparateCopyLabel: 'Создать отдельный новый проект (существующий проект не будет изменён)',
      separateProjectNameExample: 'Напр.: Faserkonzept Lindenhof 2.1 (Копия)',
      separateProjectNameLabel: 'Уникальное название нового проекта',
    },
  },
  reziz: {
    cableNumber: 'Кабель № {{number}}',
    secondCable:
      'Между этими точками уже проложен кабель. Монтажники различают кабели только по цвету или обозначению.',
  },
  routeTrace: { notLoaded: 'Нет на этом устройстве', partlyLoaded: 'На устройстве частично' },
  stage322: {
    discard: 'Отменить несохранённую проверку?',
    planNeeded:
      'Этот план нужен техническому изменению, которое сейчас готовится. Сначала примените или отмените его.',
  },
  topologyCad: { orphanZoneLoaded: 'На этом устройстве без привязки к кабелям' },
} as const;
