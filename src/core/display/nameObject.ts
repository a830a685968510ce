import { cleanLabel } from './cleanLabel.ts';

interface Named {
  readonly label?: string | null;
  /** Left away where it stands beside the name anyway. */
  readonly address?: string | null;
  readonly kind: string;
}

/** What people call an object, never by its record id. */
export function nameObject({ label, address, kind }: Named): string {
  return cleanLabel(label, cleanLabel(address, kind));
}
