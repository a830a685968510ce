import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { SpliceProgress, SpliceProgressInput } from '../../core/contracts/splicePlans.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { canRepeat } from '../../editing/canRepeat.ts';
import { ExecutionOrigin } from '../../editing/ExecutionOrigin.tsx';
import { SaveStatus } from '../../editing/SaveStatus.tsx';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useSentTick } from '../../editing/useSentTick.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly assignment: { readonly id: string; readonly progress: SpliceProgress };
  /** Whether its plan is in force. */
  readonly active: boolean;
  /** Where the head of a column says what the box means. */
  readonly isLabelOnlyRead?: boolean;
}

/** Whether a splice is done, and by whom. */
export function SpliceProgressToggle({ projectId, assignment, active, isLabelOnlyRead = false }: Props) {
  const { t, locale } = useTexts();
  const { id, progress } = assignment;
  const write = useRezizMutation();
  const path = apiPath`/projects/${projectId}/splice-assignments/${id}/progress`;
  const { row, box } = useSentTick({
    write,
    checked: progress.completed,
    disabled: !active,
    describe: (completed) =>
      serverWrite<SpliceProgressInput>('PATCH', path, { version: progress.version, completed }),
  });

  const { updatedBy, updatedAt } = progress;
  return (
    <div ref={row} className="splice-progress">
      <label>
        <input {...box} />
        <span className={isLabelOnlyRead ? 'read-out' : undefined}>{t('pop.spliceCompleted')}</span>
      </label>
      <ExecutionOrigin
        progress={progress}
        pending={write.isPending}
        error={undefined}
        projectId={projectId}
      />
      {updatedBy && (
        <small>
          {updatedBy.name} · {formatDateTime(updatedAt, locale)}
        </small>
      )}
      {canRepeat(write.error) ? <SaveStatus mutation={write} /> : <ErrorAlert error={write.error} />}
    </div>
  );
}
