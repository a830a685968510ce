import { Link } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { containsText } from '../../core/display/containsText.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { ObjectCard } from '../../core/ui/ObjectCard.tsx';
import { cutPage, PagedList } from '../../core/ui/PagedList.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import { SearchField } from '../../core/ui/SearchField.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { useKnownDetail } from '../../offline/hooks/useKnownDetail.ts';
import { useNavigationProjects } from '../../offline/hooks/useNavigationProjects.ts';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { WorkDelivery } from '../../offline/ui/WorkDelivery.tsx';
import { objectState } from '../../offline/work/objectState.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './hub.css';
import { type Task, useMyTasks } from './useMyTasks.ts';

export function MyTasksScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const [state, setState] = useSearchParamState('state', 'active');
  const [search, setSearch] = useSearchParamState('search');
  const isCompleted = state === 'completed';
  return (
    <>
      <LocalDataBanner />
      <PageHeader
        title={t('ui339.tasks')}
        actions={
          <Link to="/browse/work.title" className="button">
            {t('work.claim')}
          </Link>
        }
      />
      <FilterTabs
        items={[
          { value: 'active', label: t('ui339.active') },
          { value: 'completed', label: t('work.states.COMPLETED') },
        ]}
        value={isCompleted ? 'completed' : 'active'}
        onChange={setState}
      />
      <SearchField value={search} onChange={setSearch} />
      <TaskCards user={user} isCompleted={isCompleted} search={search} />
    </>
  );
}

interface CardsProps {
  readonly user: User;
  readonly isCompleted: boolean;
  readonly search: string;
}

function TaskCards({ user, isCompleted, search }: CardsProps) {
  const { t } = useTexts();
  const [page, setPage] = useListPage();
  const projects = useNavigationProjects(user);
  const tasks = useMyTasks(user.id, projects.data);
  const found = tasks.data?.filter(
    ({ status, label, address, project }) =>
      (status === 'COMPLETED') === isCompleted && containsText([label, address, project.name], search),
  );
  // Tasks are requested by project. If the project list fails, no tasks are requested, so the list's error is
  // shown.
  const failed = projects.error ? projects : tasks;
  return (
    <PagedList
      query={{ ...failed, data: found && cutPage(found, page) }}
      page={page}
      onPage={setPage}
      isNarrowed={search !== ''}
      empty={
        <EmptyState>
          <Link to="/projects" className="button">
            {t('projects')}
          </Link>
        </EmptyState>
      }
    >
      {(rows) => (
        <div className="card-grid">
          {rows.map((task) => (
            <TaskCard key={task.id} task={task} />
          ))}
        </div>
      )}
    </PagedList>
  );
}

function TaskCard({ task }: { readonly task: Task }) {
  const { t } = useTexts();
  const { id, kind, label, address, project, progress } = task;
  const { snapshot, isBlocked } = useKnownDetail(project.id, task);
  return (
    <ObjectCard
      title={nameObject({ label, kind })}
      description={[cleanLabel(address, ''), project.name].filter(Boolean).join(' · ')}
      to={objectPath(project.id, kind, id)}
      status={objectState(task, snapshot)}
      delivery={<WorkDelivery projectId={project.id} objectId={id} />}
    >
      {isBlocked && <StatusBadge status="BLOCKED" label={t('remaining.attention')} />}
      <ProgressBar value={progress.percent} label={t('remaining.objectProgress')} />
    </ObjectCard>
  );
}
