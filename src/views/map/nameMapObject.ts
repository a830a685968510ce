import { cleanLabel } from '../../core/display/cleanLabel.ts';

interface Named {
  readonly kind: string;
  readonly label: string;
  readonly address?: string | null | undefined;
}

const nameByKind = new Map([
  ['Pop', 'PoP'],
  ['Kvz', 'KVz'],
]);

/** Returns the name of an object for the map and its exported files. It is the same in every language. */
export function nameMapObject({ kind, label, address }: Named): string {
  const name = kind === 'Muffe' ? label.replace(' / ', ' · ') : label;
  return cleanLabel(name, cleanLabel(address, nameByKind.get(kind) ?? kind));
}
