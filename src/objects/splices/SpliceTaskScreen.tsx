import { useQuery } from '@tanstack/react-query';
import { useParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { PhotoSection } from '../../photos/PhotoSection.tsx';
import { ownerOf, readTaskState, spliceTasksQuery } from '../../splice-plans/progress/spliceTasks.ts';
import { useTaskNames } from '../../splice-plans/progress/useTaskNames.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { SpliceTaskLinks } from './SpliceTaskLinks.tsx';
import { SpliceTaskWork } from './SpliceTaskWork.tsx';

/** The online page of one splice. */
export function SpliceTaskScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { id: projectId = '', assignmentId = '' } = useParams();
  const query = useQuery({
    ...spliceTasksQuery(projectId),
    select: (tasks: readonly SpliceTask[]) => findTask(tasks, assignmentId),
  });
  const task = useShownRecord(query);
  const { nameTask, nameTarget } = useTaskNames(projectId, task ? [task] : []);
  if (!task) return <QueryState query={query} />;

  const { kind, id: objectId } = ownerOf(task);
  const planId = task.planId ?? task.plan.id;
  return (
    <>
      <PageHeader
        title={nameTask(task)}
        description={namePlace(task)}
        actions={<StatusBadge status={readTaskState(task)} />}
      />
      <section className="panel">
        <div>
          <h2>→ {nameTarget(task)}</h2>
          <small>
            {task.sourceTube.rezizCount || '—'}F · {t('planning.status.APPROVED')}
          </small>
        </div>
        <SpliceTaskWork
          projectId={projectId}
          task={task}
          name={`${nameTask(task)} → ${nameTarget(task)}`}
          user={user}
          query={query}
        />
        <QueryState query={query} />
      </section>
      <SpliceTaskLinks projectId={projectId} task={task} />
      <PhotoSection
        projectId={projectId}
        objectId={objectId}
        kind={kind}
        user={user}
        initialScope={{ type: 'SPLICE', assignmentId, planId }}
      />
      <HistoryPanel
        projectId={projectId}
        {...(kind === 'Pop' ? { popId: objectId } : { muffeId: objectId })}
      />
    </>
  );
}

/** Fails if the splice isn't listed any more, because its plan was replaced or withdrawn. */
function findTask(tasks: readonly SpliceTask[], id: string): SpliceTask {
  const task = tasks.find((candidate) => candidate.id === id);
  if (!task) throw new ApiError(404, 'NOT_FOUND');
  return task;
}

function namePlace({ plan: { muffe, pop } }: SpliceTask): string {
  const parts = muffe ? [muffe.schacht.address, muffe.designation] : [pop?.designation];
  return parts
    .map((part) => cleanLabel(part, ''))
    .filter(Boolean)
    .join(' · ');
}
