import type { ImportSession } from '../../core/contracts/projectImports.ts';

/** What the project is or will be called. */
export function nameOfImport({ previewModel, sourceMetadata }: ImportSession): string {
  return previewModel?.project.name || sourceMetadata.projectName || '—';
}
