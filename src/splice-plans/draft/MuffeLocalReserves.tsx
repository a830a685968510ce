import type { MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';
import { LocalReserves } from './LocalReserves.tsx';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
  readonly connectionId: string;
}

/** The tubes of one cable in a closure's draft, and which of them are in reserve. */
export function MuffeLocalReserves(props: Props) {
  return <LocalReserves kind="Muffe" {...props} />;
}
