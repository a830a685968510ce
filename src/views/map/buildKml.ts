import type { MapModel } from '../../core/contracts/mapModel.ts';

/** The map as a file that navigation applications open. `icon` is the address of the pin. */
export function buildKml(_map: MapModel, _icon: string): string {
  return '';
}
