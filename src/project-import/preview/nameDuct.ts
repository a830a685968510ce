import { translateFirst } from '../../translations/translate.ts';

/** Returns the microduct as the source describes it, or else the cable's colour. */
export function nameDuct(description: string | null | undefined, color: string | null | undefined): string {
  return description || (color ? (translateFirst([`reziz.colors.${color}`]) ?? color) : '—');
}
