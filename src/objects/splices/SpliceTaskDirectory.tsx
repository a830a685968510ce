import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { Link, useNavigate, useSearchParams } from 'react-router';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { isMarkOf } from '../../core/display/formatCableMark.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { DataTable } from '../../core/ui/DataTable.tsx';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { ListCount } from '../../core/ui/ListCount.tsx';
import { cutPage, PagedList } from '../../core/ui/PagedList.tsx';
import { RecordLinks } from '../../core/ui/RecordLinks.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useRetainedRows } from '../../core/ui/useRetainedRows.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { useRefreshStoredList } from '../../offline/hooks/useRefreshStoredData.ts';
import { useTexts } from '../../translations/useTexts.ts';
import '../objects.css';
import { ownerOf, readTaskState, spliceTasksQuery } from '../../splice-plans/progress/spliceTasks.ts';
import { useTaskNames } from '../../splice-plans/progress/useTaskNames.ts';
import { selectTasks } from './selectTasks.ts';

interface Props {
  readonly projectId: string;
  /** Lists only the splices that concern this cabinet, closure or POP. */
  readonly objectId?: string;
}

const none: readonly SpliceTask[] = [];

/**
 * The splices of all approved plans. A splice that is completed in the meantime stays in the list until the user
 * changes the search, the filter or the sorting.
 */
export function SpliceTaskDirectory({ projectId, objectId }: Props) {
  const { t } = useTexts();
  const navigate = useNavigate();
  const [parameters] = useSearchParams();
  const [search, setSearch] = useSearchParamState('search');
  const [state, setState] = useSearchParamState('state', 'all', 'as a step');
  const [sort, setSort] = useSearchParamState('sort', 'label', 'as a step');
  const [page, setPage] = useListPage();
  // Replaces cached splices immediately. Otherwise the next poll would, perhaps just when the user is about to
  // click.
  const query = useQuery({ ...spliceTasksQuery(projectId), staleTime: 0 });
  const { data: tasks = none, isFetchedAfterMount } = query;
  const places = useMemo(() => query.data && groupByPlace(query.data), [query.data]);
  useRefreshStoredList('splices', places, projectId);
  const cables = useProjectCables(projectId, search !== '');
  const found = useMemo(() => {
    const marked = cables.filter(({ id }) => isMarkOf(search, id));
    const markedLines = marked.flatMap(({ lineIdentifier }) => lineIdentifier ?? []);
    return selectTasks(tasks, { objectId, search, markedLines, state, sort });
  }, [tasks, cables, objectId, search, state, sort]);
  const listed = useRetainedRows(
    tasks,
    found,
    [isFetchedAfterMount, projectId, objectId, search, state, sort].join(' '),
  );
  const shown = cutPage(listed, page);
  const { nameTask, nameTarget } = useTaskNames(projectId, shown.items);

  // Keeps the parameter "onlineDetails" in links, so that users of the online pages stay there.
  const details = parameters.get('onlineDetails') === '1' ? '?onlineDetails=1' : '';
  const linkTo = ({ id }: SpliceTask) => `/projects/${projectId}/splices/${id}${details}`;
  return (
    <>
      <div className="list-filter short-filter">
        <DebouncedSearchField value={search} onChange={setSearch} />
        <select aria-label={t('sort')} value={sort} onChange={({ target }) => setSort(target.value)}>
          <option value="label">{t('ui339.sort.label')}</option>
          <option value="status">{t('ui339.sort.status')}</option>
          <option value="updated">{t('ui339.sort.updated')}</option>
        </select>
        <FilterTabs
          label={t('status')}
          items={[
            { value: 'all', label: t('stage322.all') },
            { value: 'active', label: t('ui339.active') },
            { value: 'done', label: t('work.states.COMPLETED') },
          ]}
          value={state === 'active' || state === 'done' ? state : 'all'}
          onChange={setState}
        />
      </div>
      <ListCount count={query.data && listed.length} />
      <PagedList
        query={{ ...query, data: query.data && shown }}
        page={page}
        onPage={setPage}
        isNarrowed={search !== '' || state !== 'all'}
      >
        {(rows) => (
          <>
            <DataTable
              rows={rows}
              onOpen={(task) => void navigate(linkTo(task))}
              columns={[
                {
                  label: t('ui339.categories.splice'),
                  render: (task) => <Link to={linkTo(task)}>{nameTask(task)}</Link>,
                },
                { label: t('popVisual.target'), render: nameTarget },
                {
                  label: t('reference.status'),
                  render: (task) => <StatusBadge status={readTaskState(task)} />,
                },
              ]}
            />
            <div className="v-mobile-only">
              <RecordLinks
                items={rows.map((task) => ({
                  id: task.id,
                  to: linkTo(task),
                  title: nameTask(task),
                  description: (
                    <>
                      {nameTarget(task)} <StatusBadge status={readTaskState(task)} />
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

/** Groups splices by the closure or POP where they are made. */
function groupByPlace(tasks: readonly SpliceTask[]) {
  return [...groupBy(tasks, (task) => ownerOf(task).id)].map(([id, assignments]) => ({ id, assignments }));
}
