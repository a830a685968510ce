import type { EndpointType } from '../../src/core/contracts/enumerations.ts';
import type { WorkObjectKind } from '../../src/core/contracts/work.ts';
import type { WorkPoint } from './findWorkObject.ts';

const kinds: Readonly<Record<EndpointType, WorkObjectKind>> = { MUFFE: 'Muffe', KVZ: 'Kvz', POP: 'Pop' };

/** Converts a cable's end in a request to the object where it is. */
export function toWorkPoint({ type, id }: { readonly type: EndpointType; readonly id: string }): WorkPoint {
  return { kind: kinds[type], id };
}
