import type { ColorCode } from '../../core/contracts/enumerations.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { KnownColorDot } from '../shared/KnownColorDot.tsx';

interface Props {
  readonly color?: ColorCode | null;
  readonly cable: string | null;
  readonly tube: number | null;
  /** Of a cable that leads on from here. */
  readonly isOutgoing?: boolean;
}

export function TubeName({ color, cable, tube, isOutgoing = false }: Props) {
  return (
    <ColoredName mark={<KnownColorDot color={color} />}>
      {cable} · <b>{`${isOutgoing ? 'Bd' : 'HK-Bd'} ${tube ?? '—'}`}</b>
    </ColoredName>
  );
}
