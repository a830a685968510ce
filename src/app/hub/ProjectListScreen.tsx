import type { User } from '../../core/contracts/accounts.ts';
import { containsText } from '../../core/display/containsText.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { cutPage, PagedList } from '../../core/ui/PagedList.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { SearchField } from '../../core/ui/SearchField.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { useNavigationProjects } from '../../offline/hooks/useNavigationProjects.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import './hub.css';
import { ProjectCard } from './ProjectCard.tsx';
import { ProjectCreateActions } from './ProjectCreateActions.tsx';

export function ProjectListScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const [search, setSearch] = useSearchParamState('search');
  return (
    <>
      <LocalDataBanner />
      <PageHeader title={t('projectHeading')} description={t('projectIntro')} />
      <ProjectCreateActions user={user} />
      <SearchField value={search} onChange={setSearch} />
      <ProjectCards user={user} search={search} />
    </>
  );
}

function ProjectCards({ user, search }: { readonly user: User; readonly search: string }) {
  const { t } = useTexts();
  const { localOnly, expired = [] } = useOfflineData();
  const [page, setPage] = useListPage();
  const projects = useNavigationProjects(user);
  const found = projects.data?.filter(({ name, locality }) => containsText([name, locality], search));
  return (
    <PagedList
      query={{ ...projects, data: found && cutPage(found, page) }}
      page={page}
      onPage={setPage}
      isNarrowed={Boolean(projects.data?.length)}
      empty={
        // If there are only expired copies on the device, `LocalDataBanner` above the list says so.
        (!localOnly || expired.length === 0) && (
          <EmptyState title={t(localOnly ? 'offlineNav.noProjects' : 'emptyTitle')}>
            <p>{t(user.role === 'ADMIN' ? 'emptyText' : 'emptyMember')}</p>
          </EmptyState>
        )
      }
    >
      {(rows) => (
        <div className="card-grid">
          {rows.map((project) => (
            <ProjectCard key={project.id} project={project} />
          ))}
        </div>
      )}
    </PagedList>
  );
}
