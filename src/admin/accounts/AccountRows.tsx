import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { Pagination } from '../../core/ui/Pagination.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props<Row> {
  /** With the former page as its placeholder, so that nothing jumps while the next one loads. */
  readonly query: UseQueryResult<{ readonly items: readonly Row[]; readonly total: number }>;
  readonly page: number;
  readonly onPage: (page: number) => void;
  /** Draws an `li`. */
  readonly renderRow: (row: Row, index: number) => ReactNode;
}

/** One page of a list of people. */
export function AccountRows<Row>({ query, page, onPage, renderRow }: Props<Row>) {
  const { t } = useTexts();
  const { data, isPlaceholderData } = query;
  if (query.error && !data) return <ErrorState error={query.error} onRetry={() => void query.refetch()} />;
  if (!data) return <LoadingIndicator />;
  return (
    <>
      <div className="account-rows" aria-busy={isPlaceholderData}>
        {isPlaceholderData && <LoadingIndicator />}
        {data.items.length === 0 && <p>{t('noUsers')}</p>}
        <ul className="rows">{data.items.map(renderRow)}</ul>
      </div>
      <Pagination page={page} total={data.total} onPage={onPage} />
    </>
  );
}
