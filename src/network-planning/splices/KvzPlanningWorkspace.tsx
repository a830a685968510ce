import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly kvzId: string;
}

/** Which tubes of its cables a cabinet uses. */
export function KvzPlanningWorkspace(_props: Props) {
  return <ComingScreen />;
}
