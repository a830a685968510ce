import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

export const PAGE_SIZE = 25;

interface Props {
  /** From 1. */
  readonly page: number;
  readonly total: number;
  /** Of the server's page. */
  readonly pageSize?: number;
  readonly onPage: (page: number) => void;
  readonly isDisabled?: boolean;
}

/** The pager under a list. It also shows on a page that the list has shrunk away from, as the way back. */
export function Pagination({ page, total, pageSize = PAGE_SIZE, onPage, isDisabled = false }: Props) {
  const { t } = useTexts();
  if (total <= pageSize && page <= 1) return null;
  const lastPage = Math.max(1, Math.ceil(total / pageSize));
  return (
    <div className="pagination">
      <button
        type="button"
        disabled={isDisabled || page <= 1}
        onClick={() => onPage(Math.min(page - 1, lastPage))}
      >
        <ChevronLeft size={20} aria-hidden />
        {t('previous')}
      </button>
      <span>{t('page', { page })}</span>
      <button type="button" disabled={isDisabled || page >= lastPage} onClick={() => onPage(page + 1)}>
        {t('next')}
        <ChevronRight size={20} aria-hidden />
      </button>
    </div>
  );
}
