import { toPlainLine } from './toPlainText.ts';

/** Whether two names, numbers or addresses read the same: older records hold them as they were pasted. */
export function isSameLine(one: string, other: string): boolean {
  return one === other || toPlainLine(one) === toPlainLine(other);
}
