import { cableColorStyle } from '../../core/display/cableColors.ts';
import { ColorDot } from '../../core/ui/ColorDot.tsx';

/** Nothing in place of a colour that isn't known. */
export function KnownColorDot({ color }: { readonly color: string | null | undefined }) {
  return cableColorStyle(color) && <ColorDot color={color} />;
}
