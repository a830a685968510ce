import type { EndpointType } from '../../core/contracts/enumerations.ts';

export const kindOfEnd = { MUFFE: 'Muffe', KVZ: 'Kvz', POP: 'Pop' } as const satisfies Record<
  EndpointType,
  string
>;
