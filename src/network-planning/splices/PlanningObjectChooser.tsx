import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import type { PlanningKind } from '../planningKinds.ts';

interface Props {
  readonly projectId: string;
  readonly kind: PlanningKind;
  readonly onChoose: (id: string) => void;
}

/** All cabinets, closures or POPs of a project, to choose one. */
export function PlanningObjectChooser(_props: Props) {
  return <ComingScreen />;
}
