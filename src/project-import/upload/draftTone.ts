import type { ProjectImportDraft } from '../../core/contracts/projectImports.ts';

/** How a draft's stage is coloured, as the name of a status. */
export function draftTone({
  displayStage,
  errorCount,
}: Pick<ProjectImportDraft, 'displayStage' | 'errorCount'>): string {
  if (displayStage === 'IMPORTED' || displayStage === 'READY_TO_IMPORT') return 'COMPLETED';
  if (displayStage === 'FAILED' || errorCount > 0) return 'BLOCKED';
  return displayStage === 'CANCELLED' ? 'CANCELLED' : 'PENDING';
}
