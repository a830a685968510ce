import { ScanSearch } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly pageNumber: number;
  readonly onClick: () => void;
}

/** Leads from a finding to its place in the document. */
export function ShowSourceButton({ pageNumber, onClick }: Props) {
  const { t } = useTexts();
  const page = t('documents.pageNumber', { page: pageNumber });
  return (
    <button type="button" aria-label={`${t('documents.showSource')} · ${page}`} onClick={onClick}>
      <ScanSearch size={20} aria-hidden />
      {page}
    </button>
  );
}
