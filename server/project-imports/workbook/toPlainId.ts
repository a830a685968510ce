import { toSameId } from '../recordKeys.ts';

/**
 * Normalizes ids, so that those that may mean the same record are equal: "K-2", "k 02" and "K2", but not "K-1-2"
 * and "K-12".
 */
export function toPlainId(id: string): string {
  return toSameId(id)
    .replace(/[^\p{L}\d]+/gu, ' ')
    .replace(/(?<!\d) | (?!\d)/g, '')
    .replace(/(?<!\d)0+(?=\d)/g, '');
}
