import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly cable: PlanningCable;
  /** After a save, once everything shown is fresh. */
  readonly onDone?: () => void;
}

/** Which tubes of one cable its cabinet uses. */
export function KvzBundleActivation(_props: Props) {
  return <ComingScreen />;
}
