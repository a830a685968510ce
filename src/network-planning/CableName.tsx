import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import { CableColorDot } from '../splice-plans/CableColorDot.tsx';
import { describeAmongTwins, nameFarEnds } from './namePlanningCable.ts';

interface Props {
  readonly cable: PlanningCable;
  /** All that are listed with it. */
  readonly cables: readonly PlanningCable[];
  /** The object whose cables are listed, if it is one's. */
  readonly hereId?: string;
}

/** A cable in a list: where it leads to, and below it what it is. */
export function CableName({ cable, cables, hereId = '' }: Props) {
  return (
    <span className="cable-name">
      <CableColorDot color={cable.cableColor} />
      <span>
        {nameFarEnds(cable, hereId)}
        <small>{describeAmongTwins(cable, cables)}</small>
      </span>
    </span>
  );
}
