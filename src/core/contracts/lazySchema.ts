import type { z } from 'zod';

/** Creates a contract on first use. Creating all contracts at once would delay the application's start. */
export function lazySchema<Contract extends z.ZodType>(make: () => Contract): Contract {
  let contract: Contract | undefined;
  return new Proxy({} as Contract, {
    get: (_, name) => {
      contract ??= make();
      return contract[name as keyof Contract];
    },
  });
}
