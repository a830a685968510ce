import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Plans the ordinary case in fewer steps. */
export function SimplePlanningScreen() {
  return <ComingScreen />;
}
