import { UUID_PATTERN } from './uuidPattern.ts';

const internalIds = new RegExp(`(?:INTERNAL-)?${UUID_PATTERN}`, 'gi');
const outerSeparators = /^[\s·/-]+|[\s·/-]+$/g;

/** A label without the record ids that the server puts where an object has no name of its own. */
export function cleanLabel(value: unknown, fallback: string): string {
  const readable = String(value ?? '')
    .replace(internalIds, '')
    .replace(outerSeparators, '');
  return readable || fallback;
}
