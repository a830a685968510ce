import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { RunButton } from './RunButton.tsx';

export const PAGE_SIZE = 25;

/** Back leads to no page that was left "in place". */
export type TurnPage = (page: number, how?: 'in place') => void;

interface Props {
  /** From 1. */
  readonly page: number;
  readonly total: number;
  /** Of the server's page. */
  readonly pageSize?: number;
  readonly onPage: TurnPage;
  readonly isDisabled?: boolean;
  /** Whether the page has no rows: the list has shrunk away from it, or a link has led past the end. */
  readonly isEmpty?: boolean;
}

/** The pager under a list. An empty page after the last one gives way to that by itself. */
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
