import type { IssueLanguage } from './writeIssue.ts';

/** Labels of facts in a concept for which the project's records have no field. */
const labels = {
  version: { de: 'Konzeptversion', ru: 'Версия концепции' },
  customer: { de: 'Auftraggeber', ru: 'Заказчик' },
  designer: { de: 'Planung', ru: 'Проектировщик' },
  panel: { de: 'Panel', ru: 'Панель' },
  housingType: { de: 'Gehäuse', ru: 'Корпус' },
  cabinetType: { de: 'Schranktyp', ru: 'Тип шкафа' },
  haCount: { de: 'HA', ru: 'HA' },
  weCount: { de: 'WE', ru: 'WE' },
  duct: { de: 'Mikrorohr', ru: 'Микротруба' },
  length: { de: 'Planlänge', ru: 'Длина по проекту' },
} as const;

const names = Object.keys(labels) as (keyof typeof labels)[];

/** Returns the note of a record, followed by the facts that have no field. */
export function noteOf(
  language: IssueLanguage,
  note: string | null,
  facts: Readonly<Partial<Record<keyof typeof labels, string | number | null>>>,
): string | null {
  const isKnown = (fact: string | number | null | undefined) => Boolean(fact) && fact !== '—';
  const told = names
    .filter((name) => isKnown(facts[name]))
    .map((name) => `${labels[name][language]}: ${facts[name]}`);
  return joinNotes([note, told.join(' · ')]);
}

/** Returns the note of a tube, preceded by the house that the tube is meant for, if any. */
export function noteOfHouse(house: string | null, note: string | null): string | null {
  return joinNotes([house && `HA: ${house}`, note]);
}

/** Joins notes from several places, one per line. Null if there are none. */
export function joinNotes(notes: readonly (string | null | undefined)[]): string | null {
  return notes.filter(Boolean).join('\n') || null;
}
