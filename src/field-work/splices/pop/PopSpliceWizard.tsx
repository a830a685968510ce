import type { ReactNode } from 'react';
import type { PackageCable, SnapshotData } from '../../../core/contracts/offlinePackage.ts';
import type { SpliceOperationType } from '../../../core/contracts/operations.ts';
import type { WorkAssignment, WorkObject } from '../../../core/contracts/work.ts';
import type { QueuedOperation } from '../../../offline/offlineTypes.ts';

export interface PopSpliceWizardProps {
  readonly projectId: string;
  readonly projectName?: string;
  readonly task: WorkObject;
  readonly snapshot: SnapshotData;
  /** Those at the POP. */
  readonly cables: readonly PackageCable[];
  /** The project's queue, also what the server refused. */
  readonly operations: readonly QueuedOperation[];
  /** An action of the screen runs; a synchronisation run doesn't count. */
  readonly busy: boolean;
  /** The technical plan online, for administrators. */
  readonly adminHref?: string;
  /** False when nothing could be stored. */
  readonly onExecute: (operationType: SpliceOperationType, assignment: WorkAssignment) => Promise<boolean>;
  /** The buttons that add a photo of the splice. */
  readonly renderEvidence: (assignment: WorkAssignment) => ReactNode;
}

/** Leads a crew through the splices at a POP: the EVS, its positions, one splice. */
export function PopSpliceWizard(_props: PopSpliceWizardProps) {
  return null;
}
