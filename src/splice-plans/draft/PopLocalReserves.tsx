import type { PopSplicePlan } from '../../core/contracts/splicePlans.ts';
import { LocalReserves } from './LocalReserves.tsx';

interface Props {
  readonly projectId: string;
  readonly plan: PopSplicePlan;
  readonly connectionId: string;
  readonly readOnly?: boolean;
}

/** The tubes of one cable at this POP, and which of them are in reserve. */
export function PopLocalReserves(props: Props) {
  return <LocalReserves kind="Pop" {...props} />;
}
