import type { PopSpliceAssignment } from '../../core/contracts/splicePlans.ts';

interface Props {
  readonly projectId: string;
  readonly assignment: PopSpliceAssignment;
  /** Whether its plan is in force. */
  readonly active: boolean;
}

/** Whether a splice at a POP is done, and by whom. */
export function SpliceProgressToggle(_props: Props) {
  return null;
}
