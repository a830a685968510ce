import { cableColorStyle } from '../display/cableColors.ts';

interface Props {
  readonly color: string | null | undefined;
  readonly title?: string | undefined;
}

/** The colour of a cable or duct, whose name stands beside it. Empty where it isn't known. */
export function ColorDot({ color, title }: Props) {
  const style = cableColorStyle(color);
  return (
    <span
      className="cable-color-dot"
      style={style && { backgroundColor: style.hex, borderColor: style.border }}
      title={title}
      aria-hidden
    />
  );
}
