import { Check, Play } from 'lucide-react';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { describeSplice } from '../../core/display/describeSplice.ts';
import { nameState } from '../../core/display/nameState.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { readSpliceState } from '../splices/closure/readSpliceState.ts';
import type { BlockProps } from './ObjectWork.ts';
import { queueSplice } from './queueSplice.ts';
import { SplicePhotoButtons } from './SplicePhotoButtons.tsx';
import { TakeBackLink } from './TakeBackLink.tsx';
import { useTakeBack } from './useTakeBack.ts';

interface Props extends BlockProps {
  readonly assignment: WorkAssignment;
}

/** One splice: its two ends, its state, and buttons for the two steps that the crew records. */
export function SpliceWorkCard({ assignment, work, writes, isBusy, onComment }: Props) {
  const { t } = useTexts();
  const { object, stored, latest } = work;
  const { id, progress } = assignment;
  const { localPending, waitingOperationId } = readSpliceState(assignment, latest);
  const completion = latest('SPLICE_COMPLETE', id);
  const isDone = progress.completed || completion !== undefined;
  const start = latest('SPLICE_START', id);
  const isStarted = Boolean(progress.startedAt || start);
  const waitingStart = isDone || start?.syncStatus === 'SYNCED' ? undefined : start;
  const state = isDone ? 'COMPLETED' : isStarted ? 'ACTIVE' : 'NOT_STARTED';
  // The server's record names who recorded the state before this user's own entry.
  const person = completion || start ? undefined : progress.updatedBy?.name;
  const name = describeSplice(assignment, object.id, stored.cables);
  const findWayBack = useTakeBack(stored.project.id, object);

  return (
    <article className="splice-card">
      <p>
        <b>{name}</b>
      </p>
      <div className="heading with-way-back">
        <p className="soft">
          {[person, nameState(state)].filter(Boolean).join(' · ')}
          {localPending && <span className="badge pending">{t('compactWork.pending')}</span>}
        </p>
        <TakeBackLink
          to={
            isDone || waitingStart
              ? findWayBack(id, waitingOperationId ?? waitingStart?.wire.operationId)
              : undefined
          }
        />
      </div>
      <fieldset className="actions" aria-label={name}>
        <RunButton
          disabled={isBusy || isDone || isStarted}
          onClick={() => queueSplice(writes, 'SPLICE_START', assignment)}
        >
          <Play size={20} aria-hidden />
          {t('planning.start')}
        </RunButton>
        <RunButton
          disabled={isBusy || isDone}
          onClick={() => queueSplice(writes, 'SPLICE_COMPLETE', assignment)}
        >
          <Check size={20} aria-hidden />
          {t('offlineField.weldComplete')}
        </RunButton>
        <SplicePhotoButtons
          assignment={assignment}
          projectId={stored.project.id}
          object={object}
          onComment={onComment}
        />
      </fieldset>
    </article>
  );
}
