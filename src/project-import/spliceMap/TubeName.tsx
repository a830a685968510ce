import type { ColorCode } from '../../core/contracts/enumerations.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { KnownColorDot } from '../shared/KnownColorDot.tsx';

interface Props {
  readonly color?: ColorCode | null;
  readonly cable: string | null;
  readonly tube: number | null;
  /** Whether the tube's cable leads from a closure to a cabinet. The tube is then called Bd instead of HK-Bd. */
  readonly isOutgoing?: boolean;
}

export function TubeName({ color, cable, tube, isOutgoing = false }: Props) {
  return (
    <ColoredName mark={<KnownColorDot color={color} />}>
      {cable} · <b>{`${isOutgoing ? 'Bd' : 'HK-Bd'} ${tube ?? '—'}`}</b>
    </ColoredName>
  );
}
