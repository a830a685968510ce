import { keepPreviousData, useQuery } from '@tanstack/react-query';
import type { User } from '../../core/contracts/accounts.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { RecordLinks } from '../../core/ui/RecordLinks.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { FormToggle } from '../../editing/forms/FormToggle.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { BundleForm } from './BundleForm.tsx';
import { bundleListQuery } from './bundleQueries.ts';
import { describeDucts } from './describeDucts.ts';
import { nameLocation } from './nameLocation.ts';

interface Props {
  readonly projectId: string;
  readonly user: Pick<User, 'role'>;
}

export function BundleList({ projectId, user }: Props) {
  const { t, locale } = useTexts();
  const [page, setPage] = useListPage();
  const [search, setSearch] = useSearchParamState('search');
  const bundles = useQuery({
    ...bundleListQuery(projectId, page, search),
    placeholderData: keepPreviousData,
  });
  return (
    <>
      {user.role === 'ADMIN' ? (
        <FormToggle title={t('reziz.bundles')} label={t('reziz.newBundle')}>
          {(close) => <BundleForm projectId={projectId} onSaved={close} />}
        </FormToggle>
      ) : (
        <h2>{t('reziz.bundles')}</h2>
      )}
      <PagedList query={bundles} page={page} onPage={setPage} search={{ value: search, onChange: setSearch }}>
        {(rows) => (
          <RecordLinks
            items={rows.map((bundle) => ({
              id: bundle.id,
              to: `/projects/${projectId}/bundles/${bundle.id}`,
              title: `${bundle.designation} · ${describeDucts(bundle, locale)}`,
              description: bundle.locations.map(nameLocation).join(' · ') || t('reziz.noLocations'),
            }))}
          />
        )}
      </PagedList>
    </>
  );
}
