import type { MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';
import { useHouses } from '../houses/useHouses.ts';
import { LocalReserves } from './LocalReserves.tsx';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
  readonly connectionId: string;
}

/** The tubes of one cable of a closure's draft, and which of them are in reserve. */
export function MuffeLocalReserves(props: Props) {
  const houses = useHouses(props.projectId, props.plan.muffeId);
  return <LocalReserves kind="Muffe" houses={houses} {...props} />;
}
