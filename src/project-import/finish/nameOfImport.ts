import type { ImportSession } from '../../core/contracts/projectImports.ts';

/**
 * Returns the name of the created or future project: its separate name if it has one, otherwise the one in its
 * file.
 */
export function nameOfImport(
  { previewModel, sourceMetadata }: ImportSession,
  separateName: string | undefined,
): string {
  return separateName || previewModel?.project.name || sourceMetadata.projectName || '—';
}
