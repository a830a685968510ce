import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { Link, useNavigate } from 'react-router';
import type { ListedCable } from '../../../core/contracts/cables.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { formatDateTime } from '../../../core/display/formatDateTime.ts';
import { formatMetres } from '../../../core/display/formatMetres.ts';
import { DataTable } from '../../../core/ui/DataTable.tsx';
import { DebouncedSearchField } from '../../../core/ui/DebouncedSearchField.tsx';
import { ListCount } from '../../../core/ui/ListCount.tsx';
import { cutPage, PagedList } from '../../../core/ui/PagedList.tsx';
import { RecordLinks } from '../../../core/ui/RecordLinks.tsx';
import { useListPage } from '../../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../../core/ui/useSearchParamState.ts';
import { cableListQuery } from '../../../editing/cables/cableQueries.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import '../../objects.css';
import { selectCables } from './selectCables.ts';

export function CableDirectory({ projectId }: { readonly projectId: string }) {
  const { t, locale } = useTexts();
  const navigate = useNavigate();
  const [search, setSearch] = useSearchParamState('search');
  const [sort, setSort] = useSearchParamState('sort', 'label', 'as a step');
  const [page, setPage] = useListPage();
  const query = useQuery(cableListQuery(projectId));
  const found = useMemo(
    () => query.data && selectCables(query.data, { search, sort }),
    [query.data, search, sort],
  );

  const linkTo = ({ id }: ListedCable) => `/projects/${projectId}/cables/${id}`;
  const nameEnds = ({ endA, endB }: ListedCable) =>
    [endA, endB].map(({ label }) => cleanLabel(label, '—')).join(' – ');
  const nameLength = ({ calculatedLength }: ListedCable) =>
    calculatedLength === null ? '—' : formatMetres(calculatedLength);
  return (
    <>
      <div className="list-filter short-filter">
        <DebouncedSearchField value={search} onChange={setSearch} />
        <select aria-label={t('sort')} value={sort} onChange={({ target }) => setSort(target.value)}>
          <option value="label">{t('ui339.sort.label')}</option>
          <option value="length">{t('reziz.calculatedLength')}</option>
        </select>
      </div>
      <ListCount count={found?.length} />
      <PagedList
        query={{ ...query, data: found && cutPage(found, page) }}
        page={page}
        onPage={setPage}
        isNarrowed={search !== ''}
      >
        {(rows) => (
          <>
            <DataTable
              rows={rows}
              onOpen={(cable) => void navigate(linkTo(cable))}
              columns={[
                {
                  label: t('ui339.categories.cables'),
                  render: (cable) => (
                    <Link to={linkTo(cable)}>
                      {cable.name} <small>{nameEnds(cable)}</small>
                    </Link>
                  ),
                },
                { label: t('reziz.rezizCount'), render: ({ rezizCount }) => rezizCount ?? '—' },
                { label: t('reziz.calculatedLength'), render: nameLength },
                {
                  label: t('updatedAt'),
                  render: ({ updatedAt }) =>
                    updatedAt ? <time dateTime={updatedAt}>{formatDateTime(updatedAt, locale)}</time> : '—',
                },
              ]}
            />
            <div className="v-mobile-only">
              <RecordLinks
                items={rows.map((cable) => ({
                  id: cable.id,
                  to: linkTo(cable),
                  title: cable.name,
                  description: (
                    <>
                      {[
                        nameEnds(cable),
                        cable.rezizCount !== null && `${cable.rezizCount}F`,
                        cable.calculatedLength !== null && nameLength(cable),
                      ]
                        .filter(Boolean)
                        .join(' · ')}
                      <br />
                      {t('updatedAt')}: {formatDateTime(cable.updatedAt, locale) || '—'}
                    </>
                  ),
                }))}
              />
            </div>
          </>
        )}
      </PagedList>
    </>
  );
}
