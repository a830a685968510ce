import type { ApprovalInput, ImportSession } from '../../core/contracts/projectImports.ts';
import { isPdfSession } from './importSteps.ts';
import { separateNameOf } from './separateNameOf.ts';
import type { WizardState } from './wizardState.ts';

/** Returns what an approval fixes: the import as the user saw it, and the user's choices. */
export function describeApproval(
  session: ImportSession,
  { targetPlanStatus, open }: Pick<WizardState, 'targetPlanStatus' | 'open'>,
): ApprovalInput {
  const { warnings, normalizedModelHash, reviewSummary, sourceType } = session;
  const projectName = separateNameOf(session, open);
  return {
    warningsAcknowledged: warnings.length === 0 || open.warningsAcknowledged,
    normalizedModelHash,
    targetPlanStatus,
    ...(isPdfSession({ sourceType }) && { expectedReviewRevision: reviewSummary?.reviewRevision }),
    ...(projectName !== undefined && { allowSeparateProjectCopy: true, projectName }),
  };
}
