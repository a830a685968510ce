import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import { CableColorDot } from '../splice-plans/CableColorDot.tsx';
import { describeCable } from './namePlanningCable.ts';

interface Props {
  readonly cable: PlanningCable;
  /** All cables in the list, since those between the same two points get a mark. */
  readonly cables: readonly PlanningCable[];
  /** Id of the object whose cables are listed. Undefined if the list contains all cables of the project. */
  readonly hereId?: string;
}

/** The entry of a cable in a list: its name, and below that where it leads and what it looks like. */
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
