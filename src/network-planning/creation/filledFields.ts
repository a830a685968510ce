import { z } from 'zod';

/** Reads a form's fields by the contract of its request: those that were left empty aren't sent, `known` ones are. */
export function filledFields<Contract extends z.ZodType>(
  contract: Contract,
  known?: Partial<z.input<Contract>>,
) {
  return z.preprocess(
    (fields) => ({ ...Object.fromEntries(Object.entries(Object(fields)).filter(isFilled)), ...known }),
    contract,
  );
}

function isFilled([, value]: [string, unknown]): boolean {
  return typeof value !== 'string' || value.trim() !== '';
}
