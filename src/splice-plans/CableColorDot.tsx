import { COLOR_CODES, type ColorCode } from '../core/contracts/enumerations.ts';
import { UnknownColorDot } from '../core/ui/ColorDot.tsx';

/** Shows the colour of a cable in front of its name. */
export function CableColorDot({ color }: { readonly color: string | null | undefined }) {
  const known = COLOR_CODES.find((candidate) => candidate === color);
  if (!known) return <UnknownColorDot />;
  return <span className="cable-color-dot" style={{ backgroundColor: dotColors[known] }} aria-hidden />;
}

const dotColors: Readonly<Record<ColorCode, string>> = {
  RED: '#d73535',
  GREEN: '#23873a',
  BLUE: '#3173de',
  YELLOW: '#eacb26',
  WHITE: '#fff',
  GRAY: '#89939a',
  BROWN: '#864f30',
  VIOLET: '#8f47ad',
  TURQUOISE: '#2bc8c0',
  BLACK: '#151515',
  ORANGE: '#e88325',
  PINK: '#ee92c8',
};
