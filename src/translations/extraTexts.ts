/** Texts that screens ask for and the catalogues lack. */
export const germanExtras = {
  auditFields: {
    assigneeId: 'Ausführende Person',
    cableDrumId: 'Kabeltrommel',
    completed: 'Erledigt',
    connectionsConfirmed: 'Verbindungen bestätigt',
    installationCompleted: 'Montage abgeschlossen',
    legacySpliced: 'Gespleißt',
  },
  documents: {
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
  network: { muffen: 'Muffen', schachts: 'Schächte' },
  place: { latitude: 'Breite', longitude: 'Länge' },
  projectImport: {
    upload: { dropHintPdf: 'Datei hierher ziehen oder unten auswählen (.pdf)' },
    validation: {
      allowSeparateCopyLabel: 'Als eigenes neues Projekt anlegen',
      separateProjectNameExample: 'Z. B.: Faserkonzept Lindenhof 2.1 (Kopie)',
      separateProjectNameLabel: 'Name des neuen Projekts',
    },
  },
  stage322: { discard: 'Ungespeicherte Prüfung verwerfen?' },
} as const;

export const russianExtras = {
  auditFields: {
    assigneeId: 'Исполнитель',
    cableDrumId: 'Барабан / Катушка',
    completed: 'Выполнено',
    connectionsConfirmed: 'Направления подтверждены',
    installationCompleted: 'Монтаж завершён',
    legacySpliced: 'Сварено',
  },
  documents: {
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
  network: { muffen: 'Муфты', schachts: 'Колодцы' },
  place: { latitude: 'Широта', longitude: 'Долгота' },
  projectImport: {
    upload: { dropHintPdf: 'Перетащите файл сюда или выберите ниже (.pdf)' },
    validation: {
      allowSeparateCopyLabel: 'Создать отдельный новый проект (существующий проект не будет изменён)',
      separateProjectNameExample: 'Напр.: Faserkonzept Lindenhof 2.1 (Копия)',
      separateProjectNameLabel: 'Уникальное название нового проекта',
    },
  },
  stage322: { discard: 'Отменить несохранённую проверку?' },
} as const;
