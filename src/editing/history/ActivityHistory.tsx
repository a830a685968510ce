import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  /** Fixed filters of the screen that shows it. */
  readonly entityId?: string;
  readonly documentId?: string;
}

/** All that was changed in a project, to be filtered. */
export function ActivityHistory(_props: Props) {
  return <ComingScreen />;
}
