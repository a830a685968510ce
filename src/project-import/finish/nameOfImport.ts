import type { ImportSession } from '../../core/contracts/projectImports.ts';

/** What the project is or will be called: its file's name for it, unless it gets a separate one. */
export function nameOfImport(
  { previewModel, sourceMetadata }: ImportSession,
  separateName: string | undefined,
): string {
  return separateName || previewModel?.project.name || sourceMetadata.projectName || '—';
}
