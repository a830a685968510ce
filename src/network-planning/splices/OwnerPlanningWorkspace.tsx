import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
}

/** Plans the splices of a closure, one cable that leads on at a time. */
export function OwnerPlanningWorkspace(_props: Props) {
  return <ComingScreen />;
}
