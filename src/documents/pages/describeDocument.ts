import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { TextKey } from '../../translations/translate.ts';

export function nameDocument({ title, documentVersion }: Pick<ProjectDocument, 'title' | 'documentVersion'>) {
  return `${title} · ${documentVersion}`;
}

/** Returns the text that says whether a document is the current version or a previous one. */
export function currencyOf({ isCurrent }: Pick<ProjectDocument, 'isCurrent'>): TextKey {
  return isCurrent ? 'documents.currentVersion' : 'documents.previousVersion';
}
