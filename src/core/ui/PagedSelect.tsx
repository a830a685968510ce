import { Search } from 'lucide-react';
import { useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { DebouncedSearchField } from './DebouncedSearchField.tsx';
import type { ListQuery } from './PagedList.tsx';
import { PAGE_SIZE, Pagination } from './Pagination.tsx';
import { QueryState } from './QueryState.tsx';

interface Props<Row> {
  readonly label: string;
  /** Stands there while nothing is chosen. */
  readonly noneLabel?: string;
  readonly query: ListQuery<Row>;
  readonly page: number;
  readonly onPage: (page: number) => void;
  readonly search?: {
    readonly value: string;
    readonly onChange: (search: string) => void;
    readonly label?: string;
  };
  /** The id of the chosen one; empty for none. */
  readonly value: string;
  readonly onChange: (id: string) => void;
  readonly describe: (row: Row) => string;
  /** Names the chosen one where it wasn't chosen here and isn't on the page. */
  readonly chosenName?: string | undefined;
  /** Whether a form may be sent without a choice. */
  readonly isOptional?: boolean;
  readonly isDisabled?: boolean;
}

/** One choice out of a list that the server gives page by page. Its search unfolds where the list is longer than a page. */
export function PagedSelect<Row extends { readonly id: string }>(props: Props<Row>) {
  const { label, query, page, onPage, search, value, onChange, describe, chosenName = '…' } = props;
  const { isOptional = false, isDisabled = false } = props;
  const { t } = useTexts();
  const { noneLabel = t('reziz.choose') } = props;
  const [chosen, setChosen] = useState({ id: '', name: '' });
  const [isSearching, setIsSearching] = useState(false);
  const { data, error, isPlaceholderData = false } = query;
  const [total, setTotal] = useState(0);
  // The way to another page outlasts one that couldn't be loaded.
  if (data && data.total !== total) setTotal(data.total);
  const rows = data?.items ?? [];
  const isElsewhere = value !== '' && !rows.some(({ id }) => id === value);
  const isLong = total > PAGE_SIZE || page > 1 || search?.value;
  const isLoading = !data && !error && !isDisabled;

  function choose(id: string) {
    const row = rows.find((candidate) => candidate.id === id);
    if (row) setChosen({ id, name: describe(row) });
    onChange(id);
  }

  return (
    <div className="paged-select">
      <div className="choice">
        <label>
          {label}
          <select
            value={value}
            required={!isOptional}
            disabled={isDisabled || !data || isPlaceholderData}
            onChange={({ target }) => choose(target.value)}
          >
            <option value="">{isLoading ? t('loading') : noneLabel}</option>
            {isElsewhere && <option value={value}>{chosen.id === value ? chosen.name : chosenName}</option>}
            {rows.map((row) => (
              <option key={row.id} value={row.id}>
                {describe(row)}
              </option>
            ))}
            {total > PAGE_SIZE && <option disabled>{describeExtent(page, total)}</option>}
          </select>
        </label>
        {search && isLong && !isSearching && (
          <button
            type="button"
            className="icon"
            aria-label={search.label ?? t('search')}
            title={search.label ?? t('search')}
            disabled={isDisabled}
            onClick={() => setIsSearching(true)}
          >
            <Search size={20} aria-hidden />
          </button>
        )}
      </div>
      {search && isSearching && (
        <div ref={focusInput} className="search">
          <DebouncedSearchField {...search} />
        </div>
      )}
      {data?.total === 0 && <p className="soft">{t('stage322.noResults')}</p>}
      {error !== null && <QueryState query={query} />}
      {(isSearching || !search) && (
        <Pagination
          page={page}
          total={total}
          onPage={onPage}
          isEmpty={data?.items.length === 0 && !isPlaceholderData}
        />
      )}
    </div>
  );
}

/** The button that it comes for is gone. */
function focusInput(box: HTMLElement | null) {
  box?.querySelector('input')?.focus();
}

function describeExtent(page: number, total: number): string {
  const first = (page - 1) * PAGE_SIZE + 1;
  return `${first}–${Math.min(total, page * PAGE_SIZE)} / ${total}`;
}
