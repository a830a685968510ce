import { z } from 'zod';

/**
 * Reads a form's fields by the contract of its request: those that were left empty aren't sent, those that `tellKnown` gives
 * are.
 */
export function filledFields<Contract extends z.ZodType>(
  contract: Contract,
  tellKnown?: (fields: object) => Partial<z.input<Contract>> | undefined,
) {
  return z.preprocess(
    (fields) => ({
      ...Object.fromEntries(Object.entries(Object(fields)).filter(isFilled)),
      ...tellKnown?.(Object(fields)),
    }),
    contract,
  );
}

function isFilled([, value]: [string, unknown]): boolean {
  return typeof value !== 'string' || value.trim() !== '';
}
