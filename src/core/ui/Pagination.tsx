import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { RunButton } from './RunButton.tsx';

export const PAGE_SIZE = 25;

/** 'in place' replaces the entry in the history, so that Back doesn't lead to the page that was left. */
export type TurnPage = (page: number, how?: 'in place') => void;

interface Props {
  /** Starts at 1. */
  readonly page: number;
  readonly total: number;
  /** The number of rows on a page of the server. */
  readonly pageSize?: number;
  readonly onPage: TurnPage;
  readonly isDisabled?: boolean;
  /** Whether the page has no rows: the list has become shorter, or a link has led past its end. */
  readonly isEmpty?: boolean;
}

/** The pager below a list. If a page past the end is empty, it goes to the last page by itself. */
export function Pagination({
  page,
  total,
  pageSize = PAGE_SIZE,
  onPage,
  isDisabled = false,
  isEmpty = false,
}: Props) {
  const { t } = useTexts();
  const lastPage = Math.max(1, Math.ceil(total / pageSize));
  const isBeyond = isEmpty && !isDisabled && page > lastPage;
  const turnBack = useEffectEvent(() => onPage(lastPage, 'in place'));
  useEffect(() => {
    if (isBeyond) turnBack();
  }, [isBeyond]);
  if (total <= pageSize && page <= 1) return null;
  return (
    <div className="pagination">
      <RunButton disabled={isDisabled || page <= 1} onClick={() => onPage(Math.min(page - 1, lastPage))}>
        <ChevronLeft size={20} aria-hidden />
        {t('previous')}
      </RunButton>
      <span>{t('page', { page })}</span>
      <RunButton disabled={isDisabled || page >= lastPage} onClick={() => onPage(page + 1)}>
        {t('next')}
        <ChevronRight size={20} aria-hidden />
      </RunButton>
    </div>
  );
}
