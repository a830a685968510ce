import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Step 3 of planning: the splices of one cabinet, closure or POP at a time. */
export function SplicePlanningScreen() {
  return <ComingScreen />;
}
