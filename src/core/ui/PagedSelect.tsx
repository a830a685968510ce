import { useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import type { ListQuery } from './PagedList.tsx';
import { Pagination } from './Pagination.tsx';
import { QueryState } from './QueryState.tsx';
import { SettledSearchField } from './SettledSearchField.tsx';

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
}

/** One choice out of a list that the server searches and gives page by page. */
export function PagedSelect<Row extends { readonly id: string }>(props: Props<Row>) {
  const { label, query, page, onPage, search, value, onChange, describe, chosenName = '…' } = props;
  const { t } = useTexts();
  const { noneLabel = t('reziz.choose') } = props;
  const [chosen, setChosen] = useState({ id: '', name: '' });
  const rows = query.data?.items ?? [];
  const isElsewhere = value !== '' && !rows.some(({ id }) => id === value);

  function choose(id: string) {
    const row = rows.find((candidate) => candidate.id === id);
    if (row) setChosen({ id, name: describe(row) });
    onChange(id);
  }

  return (
    <div className="paged-select">
      {search && <SettledSearchField {...search} />}
      <label>
        {label}
        <select value={value} required onChange={({ target }) => choose(target.value)}>
          <option value="">{noneLabel}</option>
          {isElsewhere && <option value={value}>{chosen.id === value ? chosen.name : chosenName}</option>}
          {rows.map((row) => (
            <option key={row.id} value={row.id}>
              {describe(row)}
            </option>
          ))}
        </select>
      </label>
      {query.data?.total === 0 && <p className="soft">{t('stage322.noResults')}</p>}
      {query.error !== null && <QueryState query={query} />}
      <Pagination page={page} total={query.data?.total ?? 0} onPage={onPage} />
    </div>
  );
}
