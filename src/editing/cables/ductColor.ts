import { COLOR_CODES, type ColorCode } from '../../core/contracts/enumerations.ts';

/** Returns the colour in which a microduct is drawn; undefined if the text isn't a colour code. */
export function ductColor(code: string): string | undefined {
  const known = COLOR_CODES.find((candidate) => candidate === code);
  return known && ductColors[known];
}

const ductColors: Readonly<Record<ColorCode, string>> = {
  RED: '#e53333',
  GREEN: '#248740',
  BLUE: '#287cc4',
  YELLOW: '#e8bf22',
  WHITE: '#fff',
  GRAY: '#888',
  BROWN: '#865432',
  VIOLET: '#9955ba',
  TURQUOISE: '#35bcba',
  BLACK: '#222',
  ORANGE: '#ed8e25',
  PINK: '#ef8db7',
};
