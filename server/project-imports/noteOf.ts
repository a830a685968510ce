import type { IssueLanguage } from './writeIssue.ts';

/** What a concept tells of an object and its record has no field for. */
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

/** The note of a record, followed by the facts that have no other place. */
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

/** What is said of a tube, which may be meant for a house. */
export function noteOfHouse(house: string | null, note: string | null): string | null {
  return joinNotes([house && `HA: ${house}`, note]);
}

/** What is told in several places, a line for each. */
export function joinNotes(notes: readonly (string | null | undefined)[]): string | null {
  return notes.filter(Boolean).join('\n') || null;
}
