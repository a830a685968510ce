import { UUID_PATTERN } from './uuidPattern.ts';

const internalIds = new RegExp(`(?:INTERNAL-)?${UUID_PATTERN}`, 'gi');
const outerSeparators = /^[\s·/-]+|[\s·/-]+$/g;

/**
 * Removes the record ids that the server inserts for objects without a name. Returns `fallback` if nothing else is
 * left.
 */
export function cleanLabel(value: unknown, fallback: string): string {
  const readable = String(value ?? '')
    .replace(internalIds, '')
    .replace(outerSeparators, '');
  return readable || fallback;
}
