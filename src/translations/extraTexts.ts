/** Texts that the catalogues lack, or that replace theirs. */
export const germanExtras = {
  auditActions: {
    DERIVED_TOPOLOGY_REVIEWED: 'Erkannte Verbindung geprüft',
    DOCUMENT_ANALYSED: 'Dokumentanalyse abgeschlossen',
    DOCUMENT_ANALYSIS_REVIEWED: 'Dokumentanalyse geprüft',
    DOCUMENT_ANALYSIS_STARTED: 'Dokumentanalyse gestartet',
    DOCUMENT_REGION_CREATED: 'Quellbereich angelegt',
    DOCUMENT_REGION_REMOVED: 'Quellbereich gelöscht',
    DOCUMENT_REGION_UPDATED: 'Quellbereich geändert',
    DOCUMENT_UPDATED: 'Dokumentdaten geändert',
    DOCUMENT_WITHDRAWN: 'Dokument archiviert',
    IMPORT_APPLICATION_APPLIED: 'Import angewendet',
    IMPORT_APPLICATION_PREPARED: 'Import vorbereitet',
    IMPORT_ENTRIES_MERGED: 'Importvorschläge zusammengeführt',
    IMPORT_ENTRY_CREATED: 'Importvorschlag angelegt',
    IMPORT_ENTRY_REVIEWED: 'Importvorschlag geprüft',
    IMPORT_ENTRY_UPDATED: 'Importvorschlag geändert',
    IMPORT_ITEMS_REVIEWED: 'Auswahl für den Import geprüft',
    PROPOSED_EDGE_REVIEWED: 'Vorläufige Verbindung geprüft',
  },
  auditCodes: {
    decisions: { COMMENT: 'Kommentiert', CONFIRM: 'Bestätigt', EDIT: 'Geändert', REJECT: 'Abgelehnt' },
    proposals: { EVS: 'Spleißung am PoP', PAIR: 'Spleißung in der Muffe', RESERVE: 'Reserve' },
  },
  auditFields: {
    action: 'Entscheidung',
    assigneeId: 'Ausführende Person',
    cableDrumId: 'Kabeltrommel',
    completed: 'Erledigt',
    confirmed: 'Bestätigt',
    connectionsConfirmed: 'Verbindungen bestätigt',
    endA: 'Ende A',
    endB: 'Ende B',
    installationCompleted: 'Montage abgeschlossen',
    isPrimary: 'Hauptdokument',
    kind: 'Art',
    legacySpliced: 'Gespleißt',
    merged: 'Übernommen aus',
    proposedAction: 'Vorgeschlagene Aktion',
    selected: 'Für den Import ausgewählt',
    state: 'Status',
    title: 'Titel',
  },
  cloudStorage: {
    errors: { CLOUD_PROVIDER_NOT_CONFIGURED: 'Zuerst einen Anbieter einschalten und speichern' },
  },
  deviceOffline: {
    clockBehind:
      'Die Uhr dieses Geräts geht nach. Stellen Sie Datum und Uhrzeit richtig, dann geht es ohne Anmeldung weiter.',
    clockWrong:
      'Die Uhr dieses Geräts geht falsch. Ihre Arbeit lässt sich so vielleicht nicht öffnen, vor allem ohne Netz: Stellen Sie Datum und Uhrzeit richtig.',
    notLoaded:
      'Dazu ist auf diesem Gerät nichts gespeichert. Mit Netzwerk erscheint hier, was es im Projekt gibt.',
    reload: 'App neu laden',
  },
  documents: {
    analyzeFirst: 'Zuerst das Dokument unter „Dokumentanalyse“ analysieren',
    compareFirst: 'Zuerst mit dem Projekt vergleichen',
    finishFirst: 'Zuerst die offene Eingabe speichern oder abbrechen',
    newestOnly: 'Nur aus der aktuellen Version wird importiert',
    pictureLeftOut:
      'Ein Bild auf dieser Seite ist für dieses Gerät zu groß oder beschädigt und fehlt deshalb hier.',
    references: {
      bundleId: 'Rohrverband',
      endAId: 'Bauwerk Ende A',
      endBId: 'Bauwerk Ende B',
      muffeId: 'Muffe',
      popId: 'PoP',
    },
    saveFirst: 'Zuerst speichern',
    selectVisible: 'Sichtbaren Ausschnitt auswählen',
  },
  editing: {
    clearFirst: 'Zuerst klären, was oben rot steht',
    emptyReport: 'Bitte mindestens ein Feld ausfüllen.',
    leave: 'Verlassen',
    onItsWay: 'Ihre Änderungen sind schon unterwegs zum Server. Das Formular verlassen?',
    objects: { CableContinuity: 'Kabelkontinuität', SpliceReserve: 'Reserve' },
  },
  errors: {
    CASSETTES_EXCEED_PLAN: 'Es sind mehr Kassetten montiert als geplant.',
    COORDINATES_INCOMPLETE: 'Breitengrad und Längengrad nur zusammen angeben.',
    DOCUMENT_WITHDRAWN:
      'Dieses Dokument wurde archiviert und gilt nicht mehr. Die aktuellen Pläne stehen in der Dokumentliste des Projekts.',
    FIBRES_WITHOUT_TUBE: 'Die Faserzahl muss ein Vielfaches der Fasern je Tube sein (höchstens 2048 Tuben).',
    NOT_CONFIRMED:
      'Der Server hat noch nichts bestätigt. Die App sieht weiter nach, ob es angekommen ist: Bitte kurz warten.',
    NOT_SAVED_IN_TRASH: 'Nicht gespeichert: Das Projekt liegt im Papierkorb.',
    OFFLINE_HELD: 'Der Server hat es inzwischen auch so.',
    OFFLINE_REPLACED: 'Durch einen späteren eigenen Eintrag ersetzt.',
    OFFLINE_STORAGE_LOST:
      'Auf diesem Gerät lässt sich gerade nichts speichern. Notieren Sie, was Sie eingegeben haben, und laden Sie die App neu.',
    UPLOAD_TOO_LARGE:
      'Die Datei ist zu groß für den Weg zum Server und kam nicht an. Ein Administrator muss dort größere Dateien zulassen, dann erneut senden.',
  },
  frame: {
    leftOut: 'Hier fehlen Einträge, die sich nicht lesen lassen: {{count}}',
    entriesStay:
      'Noch nicht übertragen: {{count}}. Das bleibt verschlüsselt auf diesem Gerät und geht erst hinaus, wenn Sie sich hier wieder anmelden.',
    signInLater: 'Wieder anmelden können Sie sich erst, wenn der Server erreichbar ist.',
    toContent: 'Zum Inhalt',
    stillLoading: 'Wird noch geladen. Das kann ein bis zwei Minuten dauern.',
  },
  home: {
    activeObjects: 'Objekte in Bearbeitung',
    completedObjects: 'Abgeschlossene Objekte',
  },
  importApplication: { noSafe: 'Keine sicheren Vorschläge offen' },
  lateSuccess: {
    created: 'Schon angelegt: „{{name}}“.',
    createdUnnamed: 'Schon angelegt.',
    createAnother: 'Zusätzlich anlegen',
    notSaved: 'Eine Änderung ist vielleicht nicht gespeichert. Bitte nachsehen.',
    open: 'Öffnen',
    several: 'Neu dazugekommen sind {{count}} gleiche Einträge: „{{name}}“. Bitte löschen, was zu viel ist.',
    severalUnnamed: 'Neu dazugekommen sind {{count}} gleiche Einträge. Bitte löschen, was zu viel ist.',
  },
  metres: { whichMeant: 'Was ist gemeint?' },
  muffeSplice: { refused: 'Vom Server nicht übernommen', takeBack: 'Falsch markiert?' },
  offlineField: {
    abovePlan: 'Das sind mehr Kassetten als geplant. Im Plan: {{planned}}.',
    cablePlace: 'Fotos und Kommentare gehören zu',
    cancelledTooLate:
      'Verworfen, war aber schon unterwegs: Bitte in der App beim Objekt nachsehen, ob es angekommen ist.',
    deletesPhoto: 'Das Foto wird dabei aus der App gelöscht.',
    deletesProjects:
      'Damit verschwinden alle Projekte von diesem Gerät. Ohne Netz können Sie dann nicht weiterarbeiten.',
    enterAgain: 'Neu erfassen: {{name}}',
    goesAlong: 'Gehört dazu',
    makeRoom: 'Speicher aufräumen',
    otherDrum: 'eine andere Trommel',
    startStays: 'Dass der Spleiß begonnen ist, hat der Server schon: Das lässt sich nicht zurücknehmen.',
  },
  offlineNav: {
    asOf: 'Stand: {{time}}',
    backToFieldWork: 'Zurück zur Feldarbeit',
    copiesExpired:
      'Kopien auf dem Gerät abgelaufen: {{names}}. Verbinden Sie das Gerät einmal mit dem Netz, um sie zu erneuern.',
    copyExpired:
      'Die Kopie dieses Projekts auf dem Gerät ist seit {{time}} abgelaufen. Verbinden Sie das Gerät einmal mit dem Netz, um sie zu erneuern.',
  },
  photos: {
    limits: {
      file: 'Aus der Galerie gehen höchstens {{limit}} MB.',
      lowerCamera: 'Stellen Sie in der Kamera eine kleinere Auflösung ein.',
      pixels: 'Erlaubt sind {{limit}} Megapixel ({{allowed}}), dieses Foto hat {{own}}.',
      side: 'Erlaubt sind {{limit}} Pixel in Breite und Höhe, dieses Foto hat {{own}}.',
      takeAnew: 'Mit „{{camera}}“ geht es: Dann verkleinert die App das Bild.',
    },
    needsNetwork: 'Geht wieder, sobald Netz da ist',
    ownTimePolicy:
      'Eine optimierte Kopie wird gespeichert, die Datei bleibt unverändert. Zeitangabe: Aufnahmezeit oder, wenn sie fehlt, Änderungsdatum der Datei. Lokale Daten können durch Löschen der Website-Daten verloren gehen.',
  },
  place: { latitude: 'Breite', longitude: 'Länge' },
  planning: {
    chooseFirst: 'Zuerst oben auswählen',
    confirmFirst: 'Zuerst oben bestätigen',
    reasonFirst: 'Zuerst begründen, dann entscheiden',
    reasonShort: 'Begründung zu kurz: mindestens 3 Zeichen',
  },
  planningFlow: {
    errors: {
      NOT_CONFIRMED:
        'Der Server hat noch nichts bestätigt. Die App sieht weiter nach, ob es angekommen ist: Bitte kurz warten.',
      NOT_SAVED_IN_TRASH: 'Nicht gespeichert: Das Projekt liegt im Papierkorb.',
    },
    giveUp: 'Belegte Bd am KVz aufgeben?',
    givenUp: 'Der KVz nutzt sie dann nicht mehr, und ihre Spleiße führen ins Leere:',
    spliceUnclear: 'Vielleicht gespleißt',
    isTrunk:
      'Dieses Kabel ist hier Hauptkabel. Soll es weiterführen, entfernen Sie zuerst diese Zuordnungen.',
    leftOut: 'Im Plan fehlt noch:',
    settleFirst: 'Vor der Freigabe zu klären:',
    takeFromReserve: 'Aus der Reserve zuordnen ({{count}})',
    ticksWait: 'Angekreuzte HK-Bd sind noch nicht zugeordnet und fehlen im Plan: {{places}}',
  },
  popCheckbox: {
    evsElsewhere: 'Gehört zu einem anderen PoP',
    reviewEvs: 'EVS {{number}}: Belegung prüfen',
  },
  projectAudit: {
    nothingPrepared: 'In diesem Fenster ist noch keins vorbereitet',
    sourceFixed: 'Der Import steht fest, solange in der Übersicht ein Paket offen ist.',
  },
  projectImport: {
    closed: 'Dieser Import ist beendet. Hier lässt sich nichts mehr ändern.',
    conflicts: {
      settledMeanwhile:
        'Dieser Konflikt ist inzwischen gelöst. Was Sie dazu geschrieben haben, bleibt hier, bis Sie es verwerfen.',
    },
    engineering: {
      actions: {
        confirmMeant: 'Ja, so ist es gemeint',
      },
      editors: {
        evsStaysPlaced: 'Ohne EVS-Nummer bleibt {{tube}} auf EVS {{evs}}, K{{cassette}} {{position}}.',
        evsStaysUnplaced: 'Ohne EVS-Nummer bekommt {{tube}} keine Position.',
      },
    },
    errors: {
      EXCEL_ENCRYPTED:
        'Die Datei ist mit einem Passwort geschützt. Bitte speichern Sie sie ohne Passwort und laden Sie sie noch einmal hoch.',
      EXCEL_NOT_FASERKONZEPT:
        'In der Datei ist kein Blatt der Vorlage zu erkennen. Bitte benennen Sie Blätter und Spalten wie in der Vorlage.',
    },
    excel: {
      backToTask: 'Zurück zur Aufgabe',
      acceptSuggestions: '{{count}} Vorschläge bestätigen',
      saveInRows: 'In diesen {{count}} Zeilen speichern',
      issueCodes: {
        ADDRESS_MISSING: 'Adresse fehlt',
        CABLE_NOT_AT_PLACE: 'Kabel endet nicht an diesem Ort',
        COLUMNS_UNKNOWN: 'Spalten mit anderen Namen',
        COLUMNS_UNREAD: 'Spalten, die die Vorlage nicht hat',
        COLUMN_MISSING: 'Spalte fehlt in der Datei',
        COLUMN_REPEATED: 'Spalte mehrmals vorhanden',
        COMMENTS_UNREAD: 'Kommentare an Zellen',
        DATE_FOR_NAME: 'Datum statt einer Bezeichnung',
        DITTO_MARK: 'Verweis nach oben statt einer Angabe',
        ERROR_ROWS: 'Zeilen nur mit Fehlermeldungen',
        ERROR_VALUE: 'Fehlermeldung statt einer Angabe',
        FORMULAS_WITHOUT_RESULT: 'Formeln ohne Ergebnis',
        HEADER_DETAIL_MISMATCH: 'Plankopf und Spleißplan weichen ab',
        KVZ_WITHOUT_CABLE: 'KVz ohne Zuleitung',
        MICRODUCT_MISMATCH: 'Angaben zum Mikrorohr widersprechen sich',
        NUMBER_AMBIGUOUS: 'Zahl nicht eindeutig',
        NUMBER_SHARED: 'Eine Zahl für mehrere Zeilen',
        NUMBER_UNREADABLE: 'Zahl nicht lesbar',
        POP_REFERENCE_NOT_FOUND: 'Verweis auf unbekannten PoP',
        PROJECT_REPEATED: 'Mehrere Zeilen für das Projekt',
        RECORD_REFUSED: 'Eintrag nicht übernommen',
        REFERENCE_NOT_FOUND: 'Verweis ohne Ziel',
        REZIZ_COUNT_UNREADABLE: 'Ungültige Faserzahl',
        ROWS_STRUCK: 'Durchgestrichene Zeilen',
        SHEETS_UNREAD: 'Nicht gelesene Blätter',
        SHEET_LEFT_OUT: 'Blatt wie in der Vorlage, aber nicht gelesen',
        SHEET_MISSING: 'Blatt fehlt in der Datei',
        SPLICE_LEADS_NOWHERE: 'Spleiß ohne Ziel',
        TUBE_USED_TWICE: 'Modul doppelt verwendet',
        UNKNOWN_CABLE_COLOR: 'Unbekannte Kabelfarbe',
        VALUE_MISSING: 'Angabe fehlt',
        VALUE_REPEATED: 'Bezeichnung doppelt vergeben',
        VALUE_TOO_LONG: 'Text zu lang',
        VALUE_UNKNOWN: 'Unbekannter Wert',
      },
    },
    labels: {
      cableFilter: 'Kabel filtern',
      categoryFilter: 'Nach Kategorie filtern',
      kvzFilter: 'KVz filtern',
      steps: 'Schritte des Imports',
    },
    upload: { dropHintPdf: 'Datei hierher ziehen oder unten auswählen (.pdf)' },
    validation: {
      allowSeparateCopyLabel: 'Als eigenes neues Projekt anlegen (das bestehende bleibt unverändert)',
      separateProjectNameExample: 'Z. B.: Faserkonzept Lindenhof 2.1 (Kopie)',
      separateProjectNameLabel: 'Name des neuen Projekts',
    },
  },
  reziz: {
    cableMark: 'Kabel {{mark}}',
    ductFirst: 'Zuerst das Mikrorohr auswählen',
    secondCable:
      'Zwischen diesen Punkten liegt schon ein Kabel. Hinter jedem Namen steht deshalb ein festes Kennzeichen wie „Kabel 7f39“, das Monteure auf den Mantel schreiben können.',
  },
  routeTrace: {
    dark: 'ohne Licht',
    endsAt: 'endet bei {{place}}',
    keptAt: 'Reserve bei {{place}}',
    notLoaded: 'Nicht auf diesem Gerät',
    partlyLoaded: 'Teilweise auf diesem Gerät',
  },
  stage322: {
    changeExists: 'Für dieses Kabel hat schon jemand eine technische Änderung vorbereitet.',
    decideAnew: 'Neu entscheiden',
    draftDiscarded:
      'Die technische Änderung zu diesem Entwurf wurde verworfen. Es gilt weiter der bisherige Plan.',
    planNeeded:
      'Eine technische Änderung in Vorbereitung braucht diesen Plan. Zuerst anwenden oder verwerfen.',
  },
  topologyCad: { orphanZoneLoaded: 'Auf diesem Gerät ohne Kabelzuordnung' },
} as const;

export const russianExtras: TextsLike<typeof germanExtras> = {
  auditActions: {
    DERIVED_TOPOLOGY_REVIEWED: 'Проверено распознанное соединение',
    DOCUMENT_ANALYSED: 'Анализ документа завершён',
    DOCUMENT_ANALYSIS_REVIEWED: 'Анализ документа проверен',
    DOCUMENT_ANALYSIS_STARTED: 'Анализ документа запущен',
    DOCUMENT_REGION_CREATED: 'Добавлена исходная область',
    DOCUMENT_REGION_REMOVED: 'Удалена исходная область',
    DOCUMENT_REGION_UPDATED: 'Изменена исходная область',
    DOCUMENT_UPDATED: 'Изменены данные документа',
    DOCUMENT_WITHDRAWN: 'Документ отправлен в архив',
    IMPORT_APPLICATION_APPLIED: 'Импорт применён',
    IMPORT_APPLICATION_PREPARED: 'Импорт подготовлен',
    IMPORT_ENTRIES_MERGED: 'Предложения импорта объединены',
    IMPORT_ENTRY_CREATED: 'Добавлено предложение импорта',
    IMPORT_ENTRY_REVIEWED: 'Проверено предложение импорта',
    IMPORT_ENTRY_UPDATED: 'Изменено предложение импорта',
    IMPORT_ITEMS_REVIEWED: 'Проверен выбор для импорта',
    PROPOSED_EDGE_REVIEWED: 'Проверена предварительная связь',
  },
  auditCodes: {
    decisions: { COMMENT: 'Комментарий', CONFIRM: 'Подтверждено', EDIT: 'Изменено', REJECT: 'Отклонено' },
    proposals: { EVS: 'Сварка на PoP', PAIR: 'Сварка в муфте', RESERVE: 'Резерв' },
  },
  auditFields: {
    action: 'Решение',
    assigneeId: 'Исполнитель',
    cableDrumId: 'Барабан / Катушка',
    completed: 'Выполнено',
    confirmed: 'Подтверждено',
    connectionsConfirmed: 'Направления подтверждены',
    endA: 'Конец A',
    endB: 'Конец B',
    installationCompleted: 'Монтаж завершён',
    isPrimary: 'Основной документ',
    kind: 'Вид',
    legacySpliced: 'Сварено',
    merged: 'Взято из',
    proposedAction: 'Предлагаемое действие',
    selected: 'Выбрано для импорта',
    state: 'Статус',
    title: 'Название',
  },
  cloudStorage: { errors: { CLOUD_PROVIDER_NOT_CONFIGURED: 'Сначала включите облако и сохраните' } },
  deviceOffline: {
    clockBehind:
      'Часы этого устройства отстают. Установите правильные дату и время, и работа продолжится без входа.',
    clockWrong:
      'Часы этого устройства идут неверно. Из-за этого ваша работа может не открыться, особенно без сети: установите правильные дату и время.',
    notLoaded:
      'На этом устройстве об этом ничего не сохранено. При наличии сети здесь появится то, что есть в проекте.',
    reload: 'Перезагрузить',
  },
  documents: {
    analyzeFirst: 'Сначала проанализируйте документ во вкладке «Анализ документа»',
    compareFirst: 'Сначала сравните с проектом',
    finishFirst: 'Сначала сохраните или отмените открытый ввод',
    newestOnly: 'Импорт возможен только из текущей версии',
    pictureLeftOut:
      'Изображение на этой странице слишком велико для этого устройства или повреждено, поэтому здесь его нет.',
    references: {
      bundleId: 'Пучок',
      endAId: 'Объект конца A',
      endBId: 'Объект конца B',
      muffeId: 'Муфта',
      popId: 'PoP',
    },
    saveFirst: 'Сначала сохраните',
    selectVisible: 'Выделить видимую часть',
  },
  editing: {
    clearFirst: 'Сначала решите то, что выделено выше красным',
    emptyReport: 'Заполните хотя бы одно поле.',
    leave: 'Закрыть',
    onItsWay: 'Ваши изменения уже отправляются на сервер. Закрыть форму?',
    objects: { CableContinuity: 'Непрерывность кабеля', SpliceReserve: 'Резерв' },
  },
  errors: {
    CASSETTES_EXCEED_PLAN: 'Установлено больше кассет, чем запланировано.',
    COORDINATES_INCOMPLETE: 'Широту и долготу указывайте только вместе.',
    DOCUMENT_WITHDRAWN:
      'Этот документ отправлен в архив и больше не действует. Актуальные планы — в списке документов проекта.',
    FIBRES_WITHOUT_TUBE: 'Количество волокон должно быть кратно числу волокон в тубе (не более 2048 туб).',
    NOT_CONFIRMED:
      'Сервер ещё ничего не подтвердил. Приложение продолжает проверять, дошли ли данные: подождите немного.',
    NOT_SAVED_IN_TRASH: 'Не сохранено: проект находится в корзине.',
    OFFLINE_HELD: 'На сервере теперь записано то же самое.',
    OFFLINE_REPLACED: 'Заменено вашей более поздней записью.',
    OFFLINE_STORAGE_LOST:
      'На этом устройстве сейчас ничего не сохраняется. Запишите то, что вы ввели, и перезагрузите приложение.',
    UPLOAD_TOO_LARGE:
      'Файл слишком велик для пути к серверу и не дошёл. Администратор должен разрешить там файлы большего размера, затем отправьте его снова.',
  },
  frame: {
    leftOut: 'Здесь нет записей, которые не удалось прочитать: {{count}}',
    entriesStay:
      'Ещё не отправлено: {{count}}. Записи останутся на этом устройстве в зашифрованном виде и уйдут на сервер, только когда вы снова войдёте здесь.',
    signInLater: 'Снова войти можно будет, только когда сервер станет доступен.',
    toContent: 'К содержанию',
    stillLoading: 'Ещё загружается. Это может занять одну-две минуты.',
  },
  home: {
    activeObjects: 'Объекты в работе',
    completedObjects: 'Завершённые объекты',
  },
  importApplication: { noSafe: 'Безопасных предложений больше нет' },
  lateSuccess: {
    created: 'Уже создано: «{{name}}».',
    createdUnnamed: 'Уже создано.',
    createAnother: 'Создать ещё одну запись',
    notSaved: 'Возможно, одно изменение не сохранилось. Проверьте, пожалуйста.',
    open: 'Открыть',
    several: 'Появились одинаковые новые записи ({{count}}): «{{name}}». Удалите лишнее.',
    severalUnnamed: 'Появились одинаковые новые записи ({{count}}). Удалите лишнее.',
  },
  metres: { whichMeant: 'Что имеется в виду?' },
  muffeSplice: { refused: 'Не принято сервером', takeBack: 'По ошибке?' },
  offlineField: {
    abovePlan: 'Это больше кассет, чем запланировано. В плане: {{planned}}.',
    cablePlace: 'Фото и комментарии относятся к',
    cancelledTooLate:
      'Отменено, но отправка уже началась: откройте объект в приложении и проверьте, дошло ли действие.',
    deletesPhoto: 'При этом фотография будет удалена из приложения.',
    deletesProjects:
      'С этого устройства исчезнут все проекты, а не фотографии. Без сети вы не сможете продолжить работу.',
    enterAgain: 'Ввести заново: {{name}}',
    goesAlong: 'Связано с этим',
    makeRoom: 'Очистить хранилище',
    otherDrum: 'другой барабан',
    startStays: 'Сервер уже знает, что сварка начата: это нельзя отменить.',
  },
  offlineNav: {
    asOf: 'Данные на {{time}}',
    backToFieldWork: 'Назад к полевой работе',
    copiesExpired:
      'Копии на устройстве устарели: {{names}}. Подключите устройство к сети один раз, чтобы обновить данные.',
    copyExpired:
      'Срок действия копии этого проекта на устройстве истёк {{time}}. Подключите устройство к сети один раз, чтобы обновить её.',
  },
  photos: {
    limits: {
      file: 'Из галереи можно добавить не больше {{limit}} МБ.',
      lowerCamera: 'Выберите в камере меньшее разрешение.',
      pixels: 'Допустимо {{limit}} Мп ({{allowed}}), у этого фото {{own}}.',
      side: 'Допустимо {{limit}} пикселей по ширине и высоте, у этого фото {{own}}.',
      takeAnew: 'Нажмите «{{camera}}»: приложение само уменьшит снимок.',
    },
    needsNetwork: 'Станет возможно, когда появится сеть',
    ownTimePolicy:
      'Сохраняется оптимизированная копия, сам файл не меняется. Время — момент съёмки, а если он неизвестен — дата изменения файла. Очистка данных сайта может удалить локальные данные.',
  },
  place: { latitude: 'Широта', longitude: 'Долгота' },
  planning: {
    chooseFirst: 'Сначала выберите выше',
    confirmFirst: 'Сначала подтвердите выше',
    reasonFirst: 'Сначала обоснование, затем решение',
    reasonShort: 'Обоснование слишком короткое: не менее 3 символов',
  },
  planningFlow: {
    errors: {
      NOT_CONFIRMED:
        'Сервер ещё ничего не подтвердил. Приложение продолжает проверять, дошли ли данные: подождите немного.',
      NOT_SAVED_IN_TRASH: 'Не сохранено: проект находится в корзине.',
    },
    giveUp: 'Отказаться от занятых Bd в KVz?',
    givenUp: 'KVz больше не будет их использовать, и их сварки никуда не приведут:',
    spliceUnclear: 'Возможно, сварена',
    isTrunk: 'Здесь этот кабель магистральный. Чтобы вести по нему дальше, сначала удалите эти назначения.',
    leftOut: 'В плане ещё нет:',
    settleFirst: 'До утверждения нужно решить:',
    takeFromReserve: 'Назначить из резерва ({{count}})',
    ticksWait: 'Отмеченные HK-Bd ещё не назначены, в плане их нет: {{places}}',
  },
  popCheckbox: {
    evsElsewhere: 'Относится к другому PoP',
    reviewEvs: 'EVS {{number}}: проверить занятость',
  },
  projectAudit: {
    nothingPrepared: 'В этом окне пакет ещё не подготовлен',
    sourceFixed: 'Импорт закреплён, пока в обзоре открыт пакет.',
  },
  projectImport: {
    closed: 'Этот импорт завершён. Изменить здесь уже ничего нельзя.',
    conflicts: {
      settledMeanwhile: 'Этот конфликт уже решён. Введённый текст останется здесь, пока вы его не удалите.',
    },
    engineering: {
      actions: {
        confirmMeant: 'Да, так и задумано',
      },
      editors: {
        evsStaysPlaced: 'Без номера EVS {{tube}} остаётся на EVS {{evs}}, K{{cassette}} {{position}}.',
        evsStaysUnplaced: 'Без номера EVS {{tube}} не получит позицию.',
      },
    },
    errors: {
      EXCEL_ENCRYPTED: 'Файл защищён паролем. Сохраните его без пароля и загрузите ещё раз.',
      EXCEL_NOT_FASERKONZEPT:
        'В файле не найдено ни одного листа шаблона. Назовите листы и столбцы так же, как в шаблоне.',
    },
    excel: {
      backToTask: 'Назад к задаче',
      acceptSuggestions: 'Подтвердить предложения ({{count}})',
      saveInRows: 'Сохранить в этих строках ({{count}})',
      issueCodes: {
        ADDRESS_MISSING: 'Не указан адрес',
        CABLE_NOT_AT_PLACE: 'Кабель не заканчивается в этом месте',
        COLUMNS_UNKNOWN: 'Столбцы с другими названиями',
        COLUMNS_UNREAD: 'Столбцы, которых нет в шаблоне',
        COLUMN_MISSING: 'Столбца нет в файле',
        COLUMN_REPEATED: 'Столбец повторяется',
        COMMENTS_UNREAD: 'Примечания к ячейкам',
        DATE_FOR_NAME: 'Дата вместо обозначения',
        DITTO_MARK: 'Ссылка на ячейку выше вместо значения',
        ERROR_ROWS: 'Строки только с сообщениями об ошибках',
        ERROR_VALUE: 'Сообщение об ошибке вместо значения',
        FORMULAS_WITHOUT_RESULT: 'Формулы без результата',
        HEADER_DETAIL_MISMATCH: 'Шапка плана расходится с картой сварки',
        KVZ_WITHOUT_CABLE: 'KVz без питающего кабеля',
        MICRODUCT_MISMATCH: 'Данные о микротрубке расходятся',
        NUMBER_AMBIGUOUS: 'Неоднозначное число',
        NUMBER_SHARED: 'Одно число на несколько строк',
        NUMBER_UNREADABLE: 'Нечитаемое число',
        POP_REFERENCE_NOT_FOUND: 'Ссылка на неизвестный PoP',
        PROJECT_REPEATED: 'Несколько строк о проекте',
        RECORD_REFUSED: 'Запись не принята',
        REFERENCE_NOT_FOUND: 'Ссылка без цели',
        REZIZ_COUNT_UNREADABLE: 'Недопустимое число волокон',
        ROWS_STRUCK: 'Зачёркнутые строки',
        SHEETS_UNREAD: 'Непрочитанные листы',
        SHEET_LEFT_OUT: 'Лист как в шаблоне, но не прочитан',
        SHEET_MISSING: 'Листа нет в файле',
        SPLICE_LEADS_NOWHERE: 'Сварка без цели',
        TUBE_USED_TWICE: 'Модуль использован дважды',
        UNKNOWN_CABLE_COLOR: 'Неизвестный цвет кабеля',
        VALUE_MISSING: 'Не указано значение',
        VALUE_REPEATED: 'Повторяющееся обозначение',
        VALUE_TOO_LONG: 'Слишком длинный текст',
        VALUE_UNKNOWN: 'Неизвестное значение',
      },
    },
    labels: {
      cableFilter: 'Фильтр кабелей',
      categoryFilter: 'Фильтр по категории',
      kvzFilter: 'Фильтр шкафов KVz',
      steps: 'Шаги импорта',
    },
    upload: { dropHintPdf: 'Перетащите файл сюда или выберите ниже (.pdf)' },
    validation: {
      allowSeparateCopyLabel: 'Создать отдельный новый проект (существующий проект не будет изменён)',
      separateProjectNameExample: 'Напр.: Faserkonzept Lindenhof 2.1 (Копия)',
      separateProjectNameLabel: 'Уникальное название нового проекта',
    },
  },
  reziz: {
    cableMark: 'Кабель {{mark}}',
    ductFirst: 'Сначала выберите микротрубку',
    secondCable:
      'Между этими точками уже проложен кабель. Поэтому за каждым названием стоит постоянная метка, например «Кабель 7f39»: монтажники могут написать её на оболочке.',
  },
  routeTrace: {
    dark: 'без света',
    endsAt: 'конец: {{place}}',
    keptAt: 'в резерве: {{place}}',
    notLoaded: 'Нет на этом устройстве',
    partlyLoaded: 'На устройстве частично',
  },
  stage322: {
    changeExists: 'Для этого кабеля уже кто-то подготовил техническое изменение.',
    decideAnew: 'Решить заново',
    draftDiscarded:
      'Техническое изменение, к которому относился этот черновик, отменено. По-прежнему действует прежний план.',
    planNeeded:
      'Этот план нужен техническому изменению, которое сейчас готовится. Сначала примените или отмените его.',
  },
  topologyCad: { orphanZoneLoaded: 'На этом устройстве без привязки к кабелям' },
};

/** The same keys, so that the compiler reports missing and surplus translations. */
type TextsLike<T> = { readonly [Key in keyof T]: T[Key] extends string ? string : TextsLike<T[Key]> };
