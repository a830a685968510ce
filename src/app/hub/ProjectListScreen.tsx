import type { User } from '../../core/contracts/accounts.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { PAGE_SIZE, Pagination } from '../../core/ui/Pagination.tsx';
import { SearchField } from '../../core/ui/SearchField.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { useNavigationProjects } from '../../offline/hooks/useNavigationProjects.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { containsText } from './containsText.ts';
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
  const { localOnly } = useOfflineData();
  const [page, setPage] = useListPage();
  const projects = useNavigationProjects(user);
  if (projects.error) return <ErrorState error={projects.error} />;
  if (!projects.data) return <LoadingState />;

  const found = projects.data.filter(({ name, locality }) => containsText([name, locality], search));
  return (
    <>
      {found.length === 0 && (
        <EmptyState title={t(localOnly ? 'offlineNav.noProjects' : 'emptyTitle')}>
          <p>{t(user.role === 'ADMIN' ? 'emptyText' : 'emptyMember')}</p>
        </EmptyState>
      )}
      <div className="card-grid">
        {found.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map((project) => (
          <ProjectCard key={project.id} project={project} />
        ))}
      </div>
      <Pagination page={page} total={found.length} onPage={setPage} />
    </>
  );
}
