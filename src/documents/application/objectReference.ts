import { SEARCHED_KINDS, type SearchedKind } from '../../core/contracts/objectSearch.ts';

interface ExistingObject {
  readonly kind: SearchedKind;
  readonly id: string;
}

/**
 * Returns the reference of an existing object, as stored in fields. For a planned object, fields contain its key.
 */
export function referToExisting({ kind, id }: ExistingObject): string {
  return `existing:${kind}:${id}`;
}

export function readExisting(reference: string): ExistingObject | undefined {
  const [prefix, kindText, id = ''] = reference.split(':');
  const kind = SEARCHED_KINDS.find((known) => known === kindText);
  return prefix === 'existing' && kind ? { kind, id } : undefined;
}
