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

/** What an object is called on the map and in its files, which no language changes. */
export function nameMapObject({ kind, label, address }: Named): string {
  const name = kind === 'Muffe' ? label.replace(' / ', ' · ') : label;
  return cleanLabel(name, cleanLabel(address, nameByKind.get(kind) ?? kind));
}
