import type { MuffeSpliceAssignment } from '../../core/contracts/splicePlans.ts';

interface Props {
  readonly projectId: string;
  readonly assignment: MuffeSpliceAssignment;
  /** Whether its plan is in force. */
  readonly active: boolean;
}

/** Whether a splice of a closure is done; the cell around it names the box. */
export function MuffeSpliceProgressToggle(_props: Props) {
  return null;
}
