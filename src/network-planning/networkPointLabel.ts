import type { EndpointType } from '../core/contracts/enumerations.ts';
import type { ListedKvz, ListedMuffe, ListedPop } from '../core/contracts/networkPlanning.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';

interface NetworkPoints {
  readonly KVZ: Pick<ListedKvz, 'number' | 'address'>;
  readonly MUFFE: Pick<ListedMuffe, 'designation' | 'schacht'>;
  readonly POP: Pick<ListedPop, 'designation' | 'address'>;
}

/** Names a cabinet, closure or POP in one line. Omits a manhole's number if the server has generated it. */
export function networkPointLabel<Type extends EndpointType>(point: NetworkPoints[Type], type: Type): string {
  return cleanLabel(partsOf[type](point).filter(Boolean).join(' · '), type);
}

const partsOf: { readonly [Type in EndpointType]: (point: NetworkPoints[Type]) => (string | null)[] } = {
  KVZ: ({ number, address }) => [number, address],
  MUFFE: ({ designation, schacht: { number, address } }) => [
    number.startsWith('INTERNAL-') ? null : number,
    designation,
    address,
  ],
  POP: ({ designation, address }) => [designation, address],
};
