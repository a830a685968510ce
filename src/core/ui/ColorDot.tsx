import { cableColorStyle } from '../display/cableColors.ts';

interface Props {
  readonly color: string | null | undefined;
  readonly title?: string;
}

/** The colour of a cable or duct; nothing where it isn't known. */
export function ColorDot({ color, title }: Props) {
  const style = cableColorStyle(color);
  if (!style) return null;
  return (
    <span
      className="cable-color-dot"
      style={{ backgroundColor: style.hex, borderColor: style.border }}
      title={title}
      aria-hidden
    />
  );
}
