import { keepPreviousData, useQuery, useQueryClient } from '@tanstack/react-query';
import { Check, Play } from 'lucide-react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { readUserId } from '../../core/api/readUserId.ts';
import { type SpliceTask, SpliceTaskPage } from '../../core/contracts/spliceTasks.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useRetainedIds } from '../../core/ui/useRetainedIds.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { searchByMark } from '../../editing/cables/searchByMark.ts';
import { useCableNames } from '../../editing/cables/useCableNames.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { SpliceErrorAlert } from '../../splice-plans/progress/SpliceErrorAlert.tsx';
import { ownerOf, readTaskState } from '../../splice-plans/progress/spliceTasks.ts';
import { useSpliceWork } from '../../splice-plans/progress/useSpliceWork.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameOwner, nameProposedTube } from './names.ts';
import { PlanSources } from './PlanSources.tsx';

interface Props {
  readonly projectId: string;
  /** Only needed if the page contains nothing but this list. */
  readonly title?: string;
}

/** Lists the splices of all approved plans, for the crews that make them. */
export function TaskList({ projectId, title }: Props) {
  const { t } = useTexts();
  const [search, setSearch] = useSearchParamState('search');
  const [page, setPage] = useListPage();
  const cables = useProjectCables(projectId, search !== '');
  const path = withQuery(apiPath`/projects/${projectId}/planning/tasks`, {
    page,
    search: searchByMark(search, cables, true),
  });
  const query = useQuery({
    ...readQuery(queryKeys.splicePlanning(projectId, path), path, SpliceTaskPage),
    placeholderData: keepPreviousData,
    refetchInterval: 30_000,
  });
  const [comment, setComment, forgetSent] = useKeptInput(
    `splice-comment:${projectId}`,
    () => '',
    (text) => text.trim() !== '',
  );
  const authorId = readUserId(useQueryClient());
  const tasks = query.data?.items ?? [];
  const work = useSpliceWork({ projectId, authorId, comment, forgetSent });
  const openIds = tasks.filter(({ progress }) => !progress.completed).map(({ id }) => id);
  const worked = useRetainedIds(openIds, path);
  /**
   * Puts the splices first that were open when the list was opened. A splice therefore stays in place when it is
   * completed.
   */
  const openFirst = (rows: readonly SpliceTask[]) => [
    ...rows.filter(({ id }) => worked.has(id)),
    ...rows.filter(({ id }) => !worked.has(id)),
  ];
  return (
    <>
      <div>
        {title && <h2>{title}</h2>}
        {query.data && (
          <p className="soft">
            {t('planning.workSummary', {
              done: query.data.completed,
              total: query.data.total,
              active: query.data.started ?? 0,
            })}
          </p>
        )}
      </div>
      <div className="planning-tools">
        <DebouncedSearchField value={search} onChange={setSearch} />
        <label className="short-note">
          {t('planning.comment')}
          <TextArea
            rows={1}
            maxLength={4000}
            value={comment}
            readOnly={work.isSending}
            onChange={({ target }) => setComment(target.value)}
          />
        </label>
      </div>
      <PagedList query={query} page={page} onPage={setPage} isNarrowed={search !== ''}>
        {(rows) => (
          <ul className="plan-cards">
            {openFirst(rows).map((task) => (
              <li key={task.id} className="panel">
                <TaskCard projectId={projectId} task={task} work={work} isWorked={worked.has(task.id)} />
              </li>
            ))}
          </ul>
        )}
      </PagedList>
    </>
  );
}

interface CardProps {
  readonly projectId: string;
  readonly task: SpliceTask;
  readonly work: ReturnType<typeof useSpliceWork>;
  /** Whether the splice was open when the list was opened. Its buttons stay after it has been completed. */
  readonly isWorked: boolean;
}

const states = { COMPLETED: 'DONE', ACTIVE: 'ACTIVE', NOT_STARTED: 'WAITING' } as const;

function TaskCard({ projectId, task, work, isWorked }: CardProps) {
  const { t } = useTexts();
  const { sourceTube, targetTube, plan, popId, progress } = task;
  const tubes = targetTube ? [sourceTube, targetTube] : [sourceTube];
  const nameCable = useCableNames(
    projectId,
    tubes.map(({ connection }) => connection),
  );
  const source = nameProposedTube(sourceTube, 'hk', nameCable);
  const target = targetTube ? nameProposedTube(targetTube, 'bd', nameCable) : namePosition(task);
  const { kind, id: ownerId } = ownerOf(task);
  const state = readTaskState(task);
  return (
    <>
      <div className="heading">
        <div className="tubes">
          <h3>{source}</h3>
          <b>→ {target}</b>
        </div>
        <span className={`badge ${state.toLowerCase()}`}>{t(`planning.taskStates.${states[state]}`)}</span>
      </div>
      <p className="soft">
        {nameOwner(plan)} · {t(popId ? 'planning.popSplice' : 'planning.muffeSplice')} · 12{' '}
        {t('planning.fibers')}
      </p>
      {isWorked && (
        <fieldset className="actions" aria-label={`${source} → ${target}`}>
          <RunButton
            disabled={work.isBusy(task) || progress.completed || progress.startedAt !== null}
            onClick={() => work.start(task)}
          >
            <Play size={20} aria-hidden />
            {t('planning.start')}
          </RunButton>
          <RunButton disabled={work.isBusy(task) || progress.completed} onClick={() => work.complete(task)}>
            <Check size={20} aria-hidden />
            {t('planning.complete')}
          </RunButton>
        </fieldset>
      )}
      {work.isBusy(task) && <SavingNote />}
      <SpliceErrorAlert projectId={projectId} assignmentId={task.id} error={work.errorOf(task)} />
      <PlanSources
        projectId={projectId}
        kind="SpliceAssignment"
        id={task.id}
        ownerPath={objectPath(projectId, kind, ownerId)}
      />
    </>
  );
}

function namePosition({ evs, cassette, position }: SpliceTask): string {
  return `EVS ${evs?.number ?? ''} · ${cassette?.number ?? ''}/${position?.code ?? ''}`;
}
