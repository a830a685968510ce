import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly popId: string;
}

/** Places the tubes that arrive at a POP onto its splice units, one cable at a time. */
export function PopPlanningWorkspace(_props: Props) {
  return <ComingScreen />;
}
