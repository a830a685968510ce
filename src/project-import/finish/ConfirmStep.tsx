import type { TargetPlanStatus } from '../../core/contracts/importModel.ts';
import type { ImportDiff, ImportSession } from '../../core/contracts/projectImports.ts';
import type { ImportWrite } from '../wizard/wizardState.ts';
import type { SeparateCopy } from './isSeparateCopyValid.ts';

interface Props {
  readonly session: ImportSession;
  readonly diff: ImportDiff;
  readonly warningsAcknowledged: boolean;
  readonly separateCopy: SeparateCopy;
  readonly targetPlanStatus: TargetPlanStatus;
  readonly onTargetPlanStatusChange: (status: TargetPlanStatus) => void;
  readonly online: boolean;
  readonly running: ImportWrite | undefined;
  /** The creation got no answer. */
  readonly unknownApplyOutcome: boolean;
  readonly errorMessage: string | undefined;
  readonly onApprove: () => void;
  readonly onApply: () => void;
  readonly onCheckStatus: () => void;
}

export function ConfirmStep(_: Props) {
  return null;
}
