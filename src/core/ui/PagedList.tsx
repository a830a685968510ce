import { type ComponentProps, type ReactNode, useState } from 'react';
import { DebouncedSearchField } from './DebouncedSearchField.tsx';
import { EmptyState } from './EmptyState.tsx';
import { LoadingIndicator } from './LoadingIndicator.tsx';
import { PAGE_SIZE, Pagination, type TurnPage } from './Pagination.tsx';
import { QueryState, type ShownQuery } from './QueryState.tsx';

export interface ListPage<Row> {
  readonly items: readonly Row[];
  /** Of all pages. */
  readonly total: number;
}

/** With `keepPreviousData` the former page stands until the next one is there. */
export interface ListQuery<Row> extends ShownQuery {
  readonly data: ListPage<Row> | undefined;
  readonly isPlaceholderData?: boolean;
}

interface Props<Row> {
  /** One that tries again by itself needs no `refetch`. */
  readonly query: Omit<ListQuery<Row>, 'refetch'> | ListQuery<Row>;
  readonly page: number;
  readonly onPage: TurnPage;
  /** While a row holds what another page would take away. */
  readonly isHeld?: boolean;
  /** For a list that the server searches; one that is there whole stands below a `SearchField` of its own. */
  readonly search?: ComponentProps<typeof DebouncedSearchField>;
  /** Something beside `search` narrows it: an empty list then says that nothing was found. */
  readonly isNarrowed?: boolean;
  /** In place of the usual words. */
  readonly empty?: ReactNode;
  readonly children: (rows: readonly Row[]) => ReactNode;
}

/** A list of which one page shows at a time: its search, its rows, its pager, and how its loading goes. */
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
  // The pager outlasts a page that couldn't be loaded.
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

/** One page of a list that is there whole. */
export function cutPage<Row>(rows: readonly Row[], page: number): ListPage<Row> {
  return { items: rows.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE), total: rows.length };
}
