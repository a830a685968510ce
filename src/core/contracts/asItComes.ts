import { z } from 'zod';

/** A part of an answer that is large and shown as it comes. */
export function asItComes<Part extends object>() {
  return z.custom<Part>((part) => typeof part === 'object' && part !== null);
}
