import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Steps 1 and 2 of planning, and the way to its advanced tools. */
export function NetworkPlanningScreen() {
  return <ComingScreen />;
}
