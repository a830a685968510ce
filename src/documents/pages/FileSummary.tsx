import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { useTexts } from '../../translations/useTexts.ts';

const MEBIBYTE = 1_048_576;
const twoDecimals = { minimumFractionDigits: 2, maximumFractionDigits: 2 } as const;

/** Shows the number of pages and the size of a file. */
export function FileSummary({ pageCount, byteSize }: Pick<ProjectDocument, 'pageCount' | 'byteSize'>) {
  const { t, locale } = useTexts();
  const size = (byteSize / MEBIBYTE).toLocaleString(locale, twoDecimals);
  return t('documents.fileSummary', { pages: pageCount, size });
}
