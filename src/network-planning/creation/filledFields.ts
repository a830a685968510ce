import { z } from 'zod';

/**
 * Returns a schema that validates a form's values against the contract of the request. Omits empty fields, and adds
 * those that `tellKnown` returns.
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
