import { COLOR_CODES, type ColorCode } from '../contracts/enumerations.ts';

/** Fill and outline of a cable's colour swatch. The outlines of white and black are visible in both appearances. */
export const CablePalette: Readonly<Record<ColorCode, { readonly hex: string; readonly border: string }>> = {
  RED: { hex: '#d73535', border: '#a32020' },
  GREEN: { hex: '#1e823c', border: '#145c2a' },
  BLUE: { hex: '#2870cc', border: '#1c5096' },
  YELLOW: { hex: '#e6be19', border: '#9c7c06' },
  WHITE: { hex: '#ffffff', border: '#75827b' },
  GRAY: { hex: '#7f8a91', border: '#556066' },
  BROWN: { hex: '#854e2e', border: '#5c331b' },
  VIOLET: { hex: '#8b46ad', border: '#612c7c' },
  TURQUOISE: { hex: '#1ea8a2', border: '#12736e' },
  BLACK: { hex: '#1d2220', border: '#6b7771' },
  ORANGE: { hex: '#e07a1d', border: '#a1530c' },
  PINK: { hex: '#de7ab0', border: '#a34a7a' },
};

/** Line colours of tubes in drawings, for each appearance. */
export const TUBE_STROKE_COLORS: Readonly<
  Record<ColorCode, { readonly light: string; readonly dark: string }>
> = {
  RED: { light: '#dc2626', dark: '#f87171' },
  GREEN: { light: '#16a34a', dark: '#4ade80' },
  BLUE: { light: '#2563eb', dark: '#60a5fa' },
  YELLOW: { light: '#ca8a04', dark: '#facc15' },
  WHITE: { light: '#64748b', dark: '#f8fafc' },
  GRAY: { light: '#6b7280', dark: '#cbd5e1' },
  BROWN: { light: '#92400e', dark: '#d97706' },
  VIOLET: { light: '#7c3aed', dark: '#c084fc' },
  TURQUOISE: { light: '#0d9488', dark: '#2dd4bf' },
  BLACK: { light: '#1e293b', dark: '#94a3b8' },
  ORANGE: { light: '#ea580c', dark: '#fb923c' },
  PINK: { light: '#db2777', dark: '#f472b6' },
};

export interface CableColorStyle {
  readonly code: ColorCode;
  readonly hex: string;
  readonly border: string;
}

export interface TubeColor {
  readonly code: ColorCode;
  readonly style: CableColorStyle;
  readonly strokeLight: string;
  readonly strokeDark: string;
}

/** Returns the style for a colour code; undefined if the text isn't one. */
export function cableColorStyle(code: string | null | undefined): CableColorStyle | undefined {
  const known = COLOR_CODES.find((candidate) => candidate === code);
  return known && styleOf(known);
}

/**
 * Returns the colour of a tube: by its number in the fibre order, which repeats after twelve, or else the cable's
 * colour.
 */
export function tubeColor(tubeNumber: number | null | undefined, cableStyle?: CableColorStyle): TubeColor {
  const style = colorOfNumber(tubeNumber) ?? cableStyle ?? styleOf('BLUE');
  const { light: strokeLight, dark: strokeDark } = TUBE_STROKE_COLORS[style.code];
  return { code: style.code, style, strokeLight, strokeDark };
}

function colorOfNumber(tubeNumber: number | null | undefined): CableColorStyle | undefined {
  if (typeof tubeNumber !== 'number' || !Number.isFinite(tubeNumber) || tubeNumber < 1) return undefined;
  return cableColorStyle(COLOR_CODES[(Math.floor(tubeNumber) - 1) % COLOR_CODES.length]);
}

function styleOf(code: ColorCode): CableColorStyle {
  return { code, ...CablePalette[code] };
}
