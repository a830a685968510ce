import { cableColorStyle } from '../../core/display/cableColors.ts';
import { ColorDot } from '../../core/ui/ColorDot.tsx';

/** Renders nothing if the colour is unknown. */
export function KnownColorDot({ color }: { readonly color: string | null | undefined }) {
  return cableColorStyle(color) && <ColorDot color={color} />;
}
