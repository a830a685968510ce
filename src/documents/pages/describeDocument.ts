import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { TextKey } from '../../translations/translate.ts';

/** As lists and links call it. */
export function nameDocument({ title, documentVersion }: Pick<ProjectDocument, 'title' | 'documentVersion'>) {
  return `${title} · ${documentVersion}`;
}

/** Whether it is the last of its chain. */
export function currencyOf({ isCurrent }: Pick<ProjectDocument, 'isCurrent'>): TextKey {
  return isCurrent ? 'documents.currentVersion' : 'documents.previousVersion';
}
