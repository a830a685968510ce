import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { KnownColorDot } from './KnownColorDot.tsx';

interface Props {
  readonly color: string | null | undefined;
  /** The colour as the source writes it. Shown instead of the colour's translated name. */
  readonly raw: string | null | undefined;
}

export function ColorChip({ color, raw }: Props) {
  const { tFirst } = useTexts();
  const name = color ? (tFirst([`reziz.colors.${color}`]) ?? color) : '—';
  return <ColoredName mark={<KnownColorDot color={color} />}>{raw || name}</ColoredName>;
}
