import { useEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { SpliceProgress, SpliceProgressInput } from '../../core/contracts/splicePlans.ts';
import { ChangedByLine } from '../../editing/ChangedByLine.tsx';
import { ExecutionOrigin } from '../../editing/ExecutionOrigin.tsx';
import { canRepeat } from '../../editing/writing/canRepeat.ts';
import { SaveStatus } from '../../editing/writing/SaveStatus.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useOptimisticCheckbox } from '../../editing/writing/useOptimisticCheckbox.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type SplicePlace, searchSplice } from '../planSplices.ts';
import './progress.css';
import { SpliceErrorAlert } from './SpliceErrorAlert.tsx';

interface Props {
  readonly projectId: string;
  readonly assignment: SplicePlace & { readonly progress: SpliceProgress };
  /** The name of the splice. It tells the checkboxes of different splices apart for screen readers. */
  readonly label: string;
  /** Whether the splice's plan is the active one. */
  readonly active: boolean;
  /** Whether the label is hidden on wide screens, where a column heading replaces it. */
  readonly isLabelInColumn?: boolean;
}

/** Checkbox that completes a splice, with the user who changed it last. */
export function SpliceProgressToggle(props: Props) {
  const { projectId, assignment, label, active, isLabelInColumn = false } = props;
  const { t } = useTexts();
  const { id, progress } = assignment;
  const write = useFibreWrite();
  const path = apiPath`/projects/${projectId}/splice-assignments/${id}/progress`;
  const row = useRef<HTMLDivElement>(null);
  const box = useOptimisticCheckbox({
    write,
    checked: progress.completed,
    version: progress.version,
    disabled: !active,
    createWrite: (completed, version) =>
      serverWrite<SpliceProgressInput>(
        'PATCH',
        path,
        { version, completed },
        searchSplice(projectId, assignment, (now) =>
          now.progress.completed === completed ? now : undefined,
        ),
      ),
  });

  // Whether the page was opened through a link to this splice.
  const isAsked = useLocation().hash === `#${id}`;
  useEffect(() => {
    if (isAsked) row.current?.scrollIntoView({ block: 'center' });
  }, [isAsked]);

  const { updatedBy, updatedAt, completed, completionSource } = progress;
  const isCarried = completed && completionSource === 'CARRIED';
  // In all other cases, the name of the user who changed the splice says enough.
  const isOriginShown = write.isPending || isCarried || (completed && updatedBy === null);
  return (
    <div ref={row} className={isAsked ? 'splice-progress asked' : 'splice-progress'}>
      <label>
        <input {...box} aria-label={`${t('pop.spliceCompleted')}: ${label}`} />
        <span className={isLabelInColumn ? 'column-text' : undefined} aria-hidden>
          {t('pop.spliceCompleted')}
        </span>
      </label>
      <div className={isOriginShown ? 'origin' : 'read-out'}>
        <ExecutionOrigin
          progress={progress}
          pending={write.isPending}
          error={undefined}
          projectId={projectId}
        />
      </div>
      {!isCarried && <ChangedByLine person={updatedBy} date={updatedAt} />}
      {canRepeat(write.error) ? (
        <SaveStatus mutation={write} />
      ) : (
        <SpliceErrorAlert projectId={projectId} assignmentId={id} error={write.error} />
      )}
    </div>
  );
}
