import type { MuffeSpliceAssignment } from '../../core/contracts/splicePlans.ts';
import { SpliceProgressToggle } from './SpliceProgressToggle.tsx';

interface Props {
  readonly projectId: string;
  readonly assignment: MuffeSpliceAssignment;
  /** Whether its plan is in force. */
  readonly active: boolean;
}

/** Whether a splice of a closure is done; in its table the column says what the box means. */
export function MuffeSpliceProgressToggle(props: Props) {
  return <SpliceProgressToggle {...props} isLabelOnlyRead />;
}
