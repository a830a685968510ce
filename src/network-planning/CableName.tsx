import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import { CableColorDot } from '../splice-plans/CableColorDot.tsx';
import { describeCable } from './namePlanningCable.ts';

interface Props {
  readonly cable: PlanningCable;
  /** All that are listed with it. */
  readonly cables: readonly PlanningCable[];
  /** The object whose cables are listed, if it is one's. */
  readonly hereId?: string;
}

/** A cable in a list: its name, and below it where it leads to. */
export function CableName({ cable, cables, hereId = '' }: Props) {
  const { name, place, look } = describeCable(cable, hereId, cables);
  return (
    <span className="cable-name">
      <CableColorDot color={cable.cableColor} />
      <span>
        {name}
        <small>{[place, look].filter(Boolean).join(' · ')}</small>
      </span>
    </span>
  );
}
