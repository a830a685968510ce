import type { z } from 'zod';

/** A contract that is made when it is first needed: to make all of them at once would hold up the start. */
export function lazySchema<Contract extends z.ZodType>(make: () => Contract): Contract {
  let contract: Contract | undefined;
  return new Proxy({} as Contract, {
    get: (_, name) => {
      contract ??= make();
      return contract[name as keyof Contract];
    },
  });
}
