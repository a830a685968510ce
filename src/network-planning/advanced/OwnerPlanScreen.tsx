import type { User } from '../../core/contracts/accounts.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly user: User;
  /** Whether it is a POP's plan, else a closure's. */
  readonly pop?: boolean;
}

/** The whole plan of one closure or POP, where new splices wait for their cabinet. */
export function OwnerPlanScreen(_props: Props) {
  return <ComingScreen />;
}
