import { Search } from 'lucide-react';
import { useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { DebouncedSearchField } from './DebouncedSearchField.tsx';
import type { ListQuery } from './PagedList.tsx';
import { PAGE_SIZE, Pagination } from './Pagination.tsx';
import { QueryState } from './QueryState.tsx';

interface Props<Row> {
  readonly label: string;
  /** The text of the empty option. */
  readonly noneLabel?: string;
  readonly query: ListQuery<Row>;
  readonly page: number;
  readonly onPage: (page: number) => void;
  readonly search?: {
    readonly value: string;
    readonly onChange: (search: string) => void;
    readonly label?: string;
  };
  /** The id of the chosen row; empty if there is none. */
  readonly value: string;
  readonly onChange: (id: string) => void;
  readonly describe: (row: Row) => string;
  /** The name of the chosen row, for a row that was chosen elsewhere and isn't on the current page. */
  readonly chosenName?: string | undefined;
  /** Whether the form can be sent without a choice. */
  readonly isOptional?: boolean;
  readonly isDisabled?: boolean;
  readonly isInvalid?: boolean;
}

/**
 * A choice from a list that the server returns page by page. If the list is longer than a page, a button opens its
 * search.
 */
export function PagedSelect<Row extends { readonly id: string }>(props: Props<Row>) {
  const { label, query, page, onPage, search, value, onChange, describe, chosenName = '…' } = props;
  const { isOptional = false, isDisabled = false, isInvalid = false } = props;
  const { t } = useTexts();
  const { noneLabel = t('reziz.choose') } = props;
  const [chosen, setChosen] = useState({ id: '', name: '' });
  const [isSearching, setIsSearching] = useState(false);
  const { data, error, isPlaceholderData = false } = query;
  const [total, setTotal] = useState(0);
  // Remembered, so that the pager stays if a page can't be loaded.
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
            aria-invalid={isInvalid}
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
          isDisabled={isDisabled}
          isEmpty={data?.items.length === 0 && !isPlaceholderData}
        />
      )}
    </div>
  );
}

/** Moves the focus to the search field, since the button that opened it has disappeared. */
function focusInput(box: HTMLElement | null) {
  box?.querySelector('input')?.focus();
}

function describeExtent(page: number, total: number): string {
  const first = (page - 1) * PAGE_SIZE + 1;
  return `${first}–${Math.min(total, page * PAGE_SIZE)} / ${total}`;
}
