import { keepPreviousData, useQuery } from '@tanstack/react-query';
import type { User } from '../../core/contracts/accounts.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { RecordLinks } from '../../core/ui/RecordLinks.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { useSectionLinks } from '../../editing/useSectionLinks.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { EvsForm } from './EvsForm.tsx';
import { evsListQuery } from './evsListQuery.ts';
import type { PopPlace } from './popPath.ts';

interface Props {
  readonly pop: PopPlace;
  readonly user: Pick<User, 'role'>;
}

/** The EVS (splice units) of a POP, and a form for a new one. */
export function EvsList({ pop, user: { role } }: Props) {
  const { t } = useTexts();
  const linkTo = useSectionLinks('Pop', pop);
  const [search, setSearch] = useSearchParamState('search');
  const [page, setPage] = useListPage();
  const units = useQuery({
    ...evsListQuery(pop, role, { search, page }),
    placeholderData: keepPreviousData,
  });
  return (
    <>
      {role === 'ADMIN' && (
        <CollapsibleSection title={t('pop.newEvs')}>
          <EvsForm pop={pop} />
        </CollapsibleSection>
      )}
      <PagedList
        query={units}
        page={page}
        onPage={setPage}
        search={{ value: search, onChange: setSearch, label: t('pop.findEvs'), inputMode: 'numeric' }}
      >
        {(rows) => (
          <RecordLinks
            items={rows.map(({ id, number }) => ({
              id,
              to: linkTo(`evs/${id}`),
              title: `EVS ${number}`,
              description: t('pop.evsCapacity'),
            }))}
          />
        )}
      </PagedList>
    </>
  );
}
