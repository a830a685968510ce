import { cleanLabel } from './cleanLabel.ts';

interface Named {
  readonly label?: string | null;
  /** Omitted if the screen already shows the address beside the name. */
  readonly address?: string | null;
  readonly kind: string;
}

/** Returns the display name of an object, which is never its record id. */
export function nameObject({ label, address, kind }: Named): string {
  return cleanLabel(label, cleanLabel(address, kind));
}
