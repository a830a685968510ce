/*
 * Binds the shared cable list to a POP's draft: `popId` is split off to serve as the owner, and
 * the remaining props go to the list and reserves alike.
 */
import type { PopSplicePlan } from '../../core/contracts/splicePlans.ts';
import { PlanCables } from './PlanCables.tsx';
import { PopLocalReserves } from './PopLocalReserves.tsx';

interface Props {
  readonly projectId: string;
  readonly popId: string;
  readonly plan: PopSplicePlan;
}

/** The cables of a POP's draft with their reserves. */
export function PopPlanCables({ popId, ...props }: Props) {
  return (
    <PlanCables kind="Pop" ownerId={popId} {...props}>
      {(connectionId) => <PopLocalReserves {...props} connectionId={connectionId} />}
    </PlanCables>
  );
}
