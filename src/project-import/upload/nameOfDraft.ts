import type { ProjectImportDraft } from '../../core/contracts/projectImports.ts';

export function nameOfDraft({ projectName, sourceFilename }: ProjectImportDraft): string {
  return projectName || sourceFilename || '—';
}
