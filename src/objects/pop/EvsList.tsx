import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useLocation } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { RecordLinks } from '../../core/ui/RecordLinks.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { EvsForm } from './EvsForm.tsx';
import { evsListQuery } from './evsListQuery.ts';
import type { PopPlace } from './popPath.ts';

interface Props {
  readonly pop: PopPlace;
  readonly user: Pick<User, 'role'>;
}

/** The splice units of a POP, and the way to a new one. */
export function EvsList({ pop, user: { role } }: Props) {
  const { t } = useTexts();
  const { search: addressQuery } = useLocation();
  const [search, setSearch] = useState('');
  const [page, setPage] = useState(1);
  const units = useQuery({
    ...evsListQuery(pop, role, { search, page }),
    placeholderData: keepPreviousData,
  });

  function find(number: string) {
    setSearch(number);
    setPage(1);
  }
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
        search={{ value: search, onChange: find, label: t('pop.findEvs'), inputMode: 'numeric' }}
      >
        {(rows) => (
          <RecordLinks
            items={rows.map(({ id, number }) => ({
              id,
              to: `${objectPath(pop.projectId, 'Pop', pop.id)}/evs/${id}${addressQuery}`,
              title: `EVS ${number}`,
              description: t('pop.evsCapacity'),
            }))}
          />
        )}
      </PagedList>
    </>
  );
}
