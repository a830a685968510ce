import type { ApprovalInput, ImportSession } from '../../core/contracts/projectImports.ts';
import { separateNameOf } from '../finish/isSeparateCopyValid.ts';
import { isPdfSession } from './importSteps.ts';
import type { WizardState } from './wizardState.ts';

/** What an approval fixes: the import as the user saw it, and his choices. */
export function describeApproval(
  { warnings, normalizedModelHash, diff, reviewSummary, sourceType }: ImportSession,
  { targetPlanStatus, open }: Pick<WizardState, 'targetPlanStatus' | 'open'>,
): ApprovalInput {
  const projectName = separateNameOf(diff, open.separateCopy);
  return {
    warningsAcknowledged: warnings.length === 0 || open.warningsAcknowledged,
    normalizedModelHash,
    targetPlanStatus,
    ...(isPdfSession({ sourceType }) && { expectedReviewRevision: reviewSummary?.reviewRevision }),
    ...(projectName !== undefined && { allowSeparateProjectCopy: true, projectName }),
  };
}
