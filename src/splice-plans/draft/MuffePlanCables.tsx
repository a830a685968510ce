import type { MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';
import { MuffeLocalReserves } from './MuffeLocalReserves.tsx';
import { PlanCables } from './PlanCables.tsx';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
}

/** The cables of a closure's draft with their roles and reserves. */
export function MuffePlanCables(props: Props) {
  return (
    <PlanCables kind="Muffe" ownerId={props.plan.muffeId} {...props}>
      {(connectionId) => <MuffeLocalReserves {...props} connectionId={connectionId} />}
    </PlanCables>
  );
}
