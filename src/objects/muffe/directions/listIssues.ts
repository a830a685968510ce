import type { CableWorkIssue } from '../../../core/contracts/muffe.ts';
import { nameIssue } from '../../../core/display/nameIssue.ts';
import { translate } from '../../../translations/translate.ts';

/** Describes the problems of a cable. Each is listed once, with the ends that it concerns. */
export function listIssues(issues: readonly CableWorkIssue[]): string[] {
  const sidesByText = new Map<string, Set<string>>();
  for (const { code, active, side } of issues) {
    if (!active) continue;
    const text = nameIssue(code);
    const sides = sidesByText.get(text) ?? new Set();
    sidesByText.set(text, side ? sides.add(side) : sides);
  }
  return [...sidesByText].map(([text, sides]) =>
    sides.size === 0 ? text : `${translate('reziz.end')} ${[...sides].sort().join(', ')}: ${text}`,
  );
}
