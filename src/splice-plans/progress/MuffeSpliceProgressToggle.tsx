import type { MuffeSpliceAssignment } from '../../core/contracts/splicePlans.ts';
import { SpliceProgressToggle } from './SpliceProgressToggle.tsx';

interface Props {
  readonly projectId: string;
  readonly assignment: MuffeSpliceAssignment;
  /** The name of the splice, for screen readers. */
  readonly label: string;
  /** Whether the splice's plan is the active one. */
  readonly active: boolean;
}

/**
 * Checkbox that completes a splice of a closure. On wide screens, the table's column heading replaces its label.
 */
export function MuffeSpliceProgressToggle(props: Props) {
  return <SpliceProgressToggle {...props} isLabelInColumn />;
}
