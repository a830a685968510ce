import { toPlainLine } from './toPlainText.ts';

/**
 * Whether two names, numbers or addresses look the same. Older records contain texts as they were pasted, not
 * normalized.
 */
export function isSameLine(one: string, other: string): boolean {
  return one === other || toPlainLine(one) === toPlainLine(other);
}
