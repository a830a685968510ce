import type { z } from 'zod';
import type { TextKey } from '../../translations/translate.ts';

/** What forms show if the input breaks a rule of a contract. Passed to the rule as its `params`. */
export interface Explanation {
  readonly text: TextKey;
  /** The fields to mark, besides the one in the issue's path. */
  readonly fields?: readonly string[];
}

/** Returns the explanation of the broken rule, or undefined if the rule has none. */
export function readExplanation(issue: z.core.$ZodIssue): Explanation | undefined {
  // Safe, since rules have no other parameters.
  return issue.code === 'custom' ? (issue.params as Explanation | undefined) : undefined;
}
