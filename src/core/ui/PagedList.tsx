import { type ComponentProps, type ReactNode, useState } from 'react';
import { DebouncedSearchField } from './DebouncedSearchField.tsx';
import { EmptyState } from './EmptyState.tsx';
import { LoadingIndicator } from './LoadingIndicator.tsx';
import { PAGE_SIZE, Pagination, type TurnPage } from './Pagination.tsx';
import { QueryState, type ShownQuery } from './QueryState.tsx';

export interface ListPage<Row> {
  readonly items: readonly Row[];
  /** The number of rows on all pages. */
  readonly total: number;
}

/** With `keepPreviousData`, the previous page stays until the next one has loaded. */
export interface ListQuery<Row> extends ShownQuery {
  readonly data: ListPage<Row> | undefined;
  readonly isPlaceholderData?: boolean;
}

interface Props<Row> {
  /** A query that retries by itself needs no `refetch`. */
  readonly query: Omit<ListQuery<Row>, 'refetch'> | ListQuery<Row>;
  readonly page: number;
  readonly onPage: TurnPage;
  /** Whether the pager is disabled, because a row contains something that would be lost on another page. */
  readonly isHeld?: boolean;
  /** For lists that the server searches. A list that is loaded completely has a separate `SearchField` above it. */
  readonly search?: ComponentProps<typeof DebouncedSearchField>;
  /** Whether a search or filter is active, so that an empty list says that nothing was found. */
  readonly isNarrowed?: boolean;
  /** Replaces the usual text for an empty list. */
  readonly empty?: ReactNode;
  readonly children: (rows: readonly Row[]) => ReactNode;
}

/** Shows one page of a list, with its search, its pager and the state of its loading. */
export function PagedList<Row>({
  query,
  page,
  onPage,
  isHeld = false,
  search,
  isNarrowed = Boolean(search?.value),
  empty = <EmptyState />,
  children,
}: Props<Row>) {
  const { data, isPlaceholderData = false } = query;
  // Remembered, so that the pager stays if a page can't be loaded.
  const [total, setTotal] = useState(0);
  if (data && data.total !== total) setTotal(data.total);
  return (
    <>
      {search && <DebouncedSearchField {...search} />}
      {data && (
        <div className="paged-rows" aria-busy={isPlaceholderData}>
          {isPlaceholderData && <LoadingIndicator />}
          {data.total > 0 ? children(data.items) : isNarrowed ? <EmptyState isNarrowed /> : empty}
        </div>
      )}
      {!data && <QueryState query={query} />}
      <Pagination
        page={page}
        total={data?.total ?? total}
        onPage={onPage}
        isDisabled={isHeld}
        isEmpty={data?.items.length === 0 && !isPlaceholderData}
      />
      {data && <QueryState query={query} />}
    </>
  );
}

/** Returns one page of a list that is loaded completely. */
export function cutPage<Row>(rows: readonly Row[], page: number): ListPage<Row> {
  return { items: rows.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE), total: rows.length };
}
