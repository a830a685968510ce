import type { MuffeWorkspace, PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import type { TubeIndex } from './indexWorkspace.ts';
import type { MuffeMapping } from './muffeMapping.ts';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
  /** The cable that leads on to a cabinet or another closure. */
  readonly feeder: PlanningCable;
  readonly workspace: Pick<MuffeWorkspace, 'cables' | 'assignments'>;
  /** The cables whose tubes it can take. */
  readonly trunks: readonly PlanningCable[];
  readonly tubes: TubeIndex;
  /** Ids of the tubes in reserve, in the plan and in what isn't saved yet. */
  readonly reserved: ReadonlySet<string>;
  readonly mapping: MuffeMapping;
  readonly onChange: (mapping: MuffeMapping) => void;
}

/** Pairs several tubes of a trunk cable with free tubes of the feeder at once. */
export function BulkHkMapping(_props: Props) {
  return <ComingScreen />;
}
