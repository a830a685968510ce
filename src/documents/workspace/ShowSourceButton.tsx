import { ScanSearch } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly pageNumber: number;
  readonly onClick: () => void;
}

/** Shows the place in the document where a result was found. */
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
