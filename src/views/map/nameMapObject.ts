import type { MapObject } from '../../core/contracts/mapModel.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';

const nameByKind = { Pop: 'PoP', Muffe: 'Muffe', Kvz: 'KVz' } as const;

/** What an object is called on the map and in its files, which no language changes. */
export function nameMapObject({ kind, label, address }: MapObject): string {
  return cleanLabel(label, cleanLabel(address, nameByKind[kind]));
}
