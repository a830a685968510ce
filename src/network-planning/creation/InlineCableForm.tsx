import type { EndpointType } from '../../core/contracts/enumerations.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Where a cable ends. */
export interface NetworkPoint {
  readonly type: EndpointType;
  readonly id: string;
}

interface Props {
  readonly projectId: string;
  /** Keeps the drafts of different callers apart. */
  readonly context: string;
  /** Ends that can't be chosen, since the caller knows them. */
  readonly source?: NetworkPoint;
  readonly target?: NetworkPoint;
  /** Gets the new cable, or the one that was there already; lists and workspaces are fresh by then. */
  readonly onDone: (cable: Pick<PlanningCable, 'id'>) => void;
  readonly onCancel: () => void;
}

/** Lays a cable within a planning screen, or gives the one that joins both points already. */
export function InlineCableForm(_props: Props) {
  return <ComingScreen />;
}
