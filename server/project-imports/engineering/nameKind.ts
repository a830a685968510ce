import type { IssueLanguage } from '../writeIssue.ts';

const words = new Map<string, Readonly<Record<IssueLanguage, string>>>([
  ['POP', { de: 'PoP/MFG', ru: 'PoP/MFG' }],
  ['SCHACHT', { de: 'Schacht', ru: 'колодец' }],
  ['MUFFE', { de: 'Muffe', ru: 'муфта' }],
  ['KVZ', { de: 'KVz', ru: 'KVz' }],
  ['CABLE', { de: 'Kabel', ru: 'кабель' }],
]);

/** What people call a kind of object. */
export function nameKind(kind: string, language: IssueLanguage): string {
  return words.get(kind)?.[language] ?? kind;
}
