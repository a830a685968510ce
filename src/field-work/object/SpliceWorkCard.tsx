import { Check, Play } from 'lucide-react';
import type { SpliceOperationType } from '../../core/contracts/operations.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { describeSplice } from '../../core/display/describeSplice.ts';
import { PhotoQuickAdd } from '../../photos/PhotoQuickAdd.tsx';
import { splicePhotoScope } from '../../photos/photoScopes.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { BlockProps } from './ObjectWork.ts';

interface Props extends BlockProps {
  readonly assignment: WorkAssignment;
}

/** One splice: from where to where, how it stands, and the two steps that the crew records. */
export function SpliceWorkCard({ assignment, work, writes, isBusy, onComment }: Props) {
  const { t } = useTexts();
  const { object, stored, latest } = work;
  const { id, progress, offline } = assignment;
  const start = latest('SPLICE_START', id);
  const completion = latest('SPLICE_COMPLETE', id);
  const scope = splicePhotoScope(assignment);
  const state = progress.completed ? 'COMPLETED' : progress.startedAt ? 'ACTIVE' : 'NOT_STARTED';

  function record(operationType: SpliceOperationType) {
    void writes.queueFieldWrite({
      operationType,
      objectId: id,
      objectType: 'SpliceAssignment',
      payload: operationType === 'SPLICE_COMPLETE' ? { completed: true } : {},
      baseVersion: progress.version,
      plan: offline?.plan ?? undefined,
    });
  }

  return (
    <article className="splice-card">
      <p>
        <b>{describeSplice(assignment, object.id, stored.cables)}</b>
      </p>
      <p className="soft">
        {[progress.updatedBy?.name, t(`work.states.${state}`)].filter(Boolean).join(' · ')}
        {(start || completion) && <span className="badge pending">{t('compactWork.pending')}</span>}
      </p>
      <div className="actions">
        <button
          type="button"
          disabled={isBusy || state !== 'NOT_STARTED' || Boolean(start || completion)}
          onClick={() => record('SPLICE_START')}
        >
          <Play size={20} aria-hidden />
          {t('planning.start')}
        </button>
        <button
          type="button"
          disabled={isBusy || progress.completed || completion !== undefined}
          onClick={() => record('SPLICE_COMPLETE')}
        >
          <Check size={20} aria-hidden />
          {t('offlineField.weldComplete')}
        </button>
        {scope && (
          <PhotoQuickAdd
            projectId={stored.project.id}
            objectId={object.id}
            kind={object.kind}
            scope={scope}
            onComment={() => onComment(`assignmentId:${id}`)}
          />
        )}
      </div>
    </article>
  );
}
