import type { EndpointType } from '../../src/core/contracts/enumerations.ts';
import type { WorkObjectKind } from '../../src/core/contracts/work.ts';
import type { WorkPoint } from './findWorkObject.ts';

const kinds: Readonly<Record<EndpointType, WorkObjectKind>> = { MUFFE: 'Muffe', KVZ: 'Kvz', POP: 'Pop' };

/** The object that a cable is to end at, as requests name it. */
export function toWorkPoint({ type, id }: { readonly type: EndpointType; readonly id: string }): WorkPoint {
  return { kind: kinds[type], id };
}
