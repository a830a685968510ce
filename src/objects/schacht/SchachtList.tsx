import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { Plus } from 'lucide-react';
import { Link } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { RecordLinks } from '../../core/ui/RecordLinks.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ListFilterBar } from './ListFilterBar.tsx';
import { nameSchacht } from './nameSchacht.ts';
import { schachtListQuery } from './schachtQueries.ts';
import { useListFilter } from './useListFilter.ts';

/** The manholes of a project. All users see the link for a new one, since the service decides who may create it. */
export function SchachtList({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const filter = useListFilter(apiPath`/projects/${projectId}/schachts`, 'number');
  const schachts = useQuery({
    ...schachtListQuery(projectId, filter.path),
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
      <ListFilterBar filter={filter} />
      <PagedList
        query={schachts}
        page={filter.page}
        onPage={filter.setPage}
        isNarrowed={filter.search !== ''}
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
