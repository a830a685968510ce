import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { Plus } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Link } from 'react-router';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { toPlainText } from '../../core/contracts/toPlainText.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { RecordLinks } from '../../core/ui/RecordLinks.tsx';
import { SearchField } from '../../core/ui/SearchField.tsx';
import { useListFilters } from '../../core/ui/useListFilters.ts';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameSchacht } from './nameSchacht.ts';
import { schachtListQuery } from './schachtQueries.ts';

const REST_MS = 300;

/** The manholes of a project. All users see the link for a new one, since the service decides who may create it. */
export function SchachtList({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const [page, setPage] = useListPage();
  // Only links set `status`.
  const [filters, setFilters] = useListFilters(['search', 'sort', 'order', 'status']);
  const { search = '', sort = 'number', order = 'asc', status } = filters;
  const path = withQuery(apiPath`/projects/${projectId}/schachts`, {
    page,
    search: toPlainText(search),
    sort,
    order,
    status,
  });
  const isTyping = useIsTyping(search);
  const schachts = useQuery({
    ...schachtListQuery(projectId, path),
    enabled: !isTyping,
    refetchInterval: 30_000,
    placeholderData: keepPreviousData,
  });
  return (
    <>
      <div className="heading">
        <div>
          <h2>{t('schachts')}</h2>
          {schachts.data && <p className="soft">{t('network.total', { count: schachts.data.total })}</p>}
        </div>
        <Link to={`/projects/${projectId}/schachts/new`} className="button primary">
          <Plus size={20} aria-hidden />
          {t('network.newSchacht')}
        </Link>
      </div>
      <div className="list-filter">
        <SearchField
          label={t('network.searchSchachts')}
          value={search}
          onChange={(typed) => setFilters({ ...filters, search: typed })}
        />
        <select
          aria-label={t('sort')}
          value={sort}
          onChange={({ target }) => setFilters({ ...filters, sort: target.value })}
        >
          <option value="number">{t('network.schachtNumber')}</option>
          <option value="address">{t('address')}</option>
          <option value="updatedAt">{t('updatedAt')}</option>
        </select>
        <select
          aria-label={t('order')}
          value={order}
          onChange={({ target }) => setFilters({ ...filters, order: target.value })}
        >
          <option value="asc">{t('ascending')}</option>
          <option value="desc">{t('descending')}</option>
        </select>
      </div>
      <PagedList
        query={schachts}
        page={page}
        onPage={setPage}
        isNarrowed={search !== ''}
        empty={<EmptyState title={t('network.noSchachts')} />}
      >
        {(rows) => (
          <RecordLinks
            items={rows.map((schacht) => ({
              id: schacht.id,
              to: `/projects/${projectId}/schachts/${schacht.id}`,
              title: nameSchacht(schacht),
              description: t('network.muffeCount', { count: schacht.muffeCount }),
            }))}
          />
        )}
      </PagedList>
    </>
  );
}

/** Whether the text has changed in the last moment. */
function useIsTyping(text: string): boolean {
  const [settled, setSettled] = useState(text);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), REST_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return settled !== text;
}
