import type { PopSplicePlan } from '../../core/contracts/splicePlans.ts';

interface Props {
  readonly projectId: string;
  readonly plan: PopSplicePlan;
  readonly connectionId: string;
  readonly readOnly?: boolean;
}

/** The tubes of one cable at this POP, and which of them are in reserve. */
export function PopLocalReserves(_props: Props) {
  return null;
}
