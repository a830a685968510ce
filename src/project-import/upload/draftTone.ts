import type { ProjectImportDraft } from '../../core/contracts/projectImports.ts';

/** Returns the name of the status whose colour a draft gets. */
export function draftTone({
  displayStage,
  errorCount,
}: Pick<ProjectImportDraft, 'displayStage' | 'errorCount'>): string {
  if (displayStage === 'IMPORTED' || displayStage === 'READY_TO_IMPORT') return 'COMPLETED';
  if (displayStage === 'FAILED' || errorCount > 0) return 'BLOCKED';
  return displayStage === 'CANCELLED' ? 'CANCELLED' : 'PENDING';
}
