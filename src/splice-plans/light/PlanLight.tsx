import { UnlitPoints } from './UnlitPoints.tsx';
import { type PlannedPlace, type TubeChoices, useLight } from './useLight.ts';

interface Props extends PlannedPlace {
  /** Beside what the plan has. */
  readonly choices?: TubeChoices;
}

/** Who gets no light by the plan of a closure or POP. */
export function PlanLight({ choices, ...place }: Props) {
  return <UnlitPoints {...useLight(place, choices)} />;
}
