import type { IssueLanguage } from '../writeIssue.ts';

const words = new Map<string, Readonly<Record<IssueLanguage, string>>>([
  ['POP', { de: 'PoP/MFG', ru: 'PoP/MFG' }],
  ['SCHACHT', { de: 'Schacht', ru: 'колодца' }],
  ['KVZ', { de: 'KVz', ru: 'KVz' }],
]);

/** Returns the kind of a place in the grammatical form that follows "Für" or "Для". */
export function nameKind(kind: string, language: IssueLanguage): string {
  return words.get(kind)?.[language] ?? kind;
}
