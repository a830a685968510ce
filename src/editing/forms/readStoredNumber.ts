import { z } from 'zod';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';

/**
 * Reads a value of a record without a precise contract, which may contain numbers as text. Returns anything else
 * unchanged, except that an empty text becomes null.
 */
export function readStoredNumber(value: unknown): unknown {
  if (value === '') return null;
  return tryAnswer(z.number(), value).data ?? value;
}
