import { z } from 'zod';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';

/** For loose records: no contract tells their reader which texts are numbers. What is none stays as it came. */
export function readStoredNumber(value: unknown): unknown {
  if (value === '') return null;
  return tryAnswer(z.number(), value).data ?? value;
}
