import { expect, it } from 'vitest';
import { draftTone } from './draftTone.ts';

it.each([
  ['IMPORTED', 0, 'COMPLETED'],
  ['READY_TO_IMPORT', 3, 'COMPLETED'],
  ['FAILED', 0, 'BLOCKED'],
  ['CANCELLED', 3, 'BLOCKED'],
  ['CANCELLED', 0, 'CANCELLED'],
  ['NEEDS_REVIEW', 1, 'BLOCKED'],
  ['UPLOADED', 0, 'PENDING'],
] as const)('colours the stage %s with %i errors as %s', (displayStage, errorCount, tone) => {
  expect(draftTone({ displayStage, errorCount })).toBe(tone);
});
