import { memo, useState } from 'react';
import type { PhotoScope } from '../../core/contracts/photos.ts';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { softHyphens } from '../../core/display/softHyphens.ts';
import { CompletedFold } from '../../core/ui/CompletedFold.tsx';
import { flushAndPaint } from '../../core/ui/flushAndPaint.ts';
import { RecordBadge } from '../../offline/ui/RecordBadge.tsx';
import { PhotoQuickAdd } from '../../photos/PhotoQuickAdd.tsx';
import type { FieldWrites } from '../workspace/FieldWrite.ts';
import type { CommentScopeKey } from './commentScopes.ts';
import { CHECK_FORMS, type CheckType, type FieldCheck } from './listFieldChecks.ts';
import type { BlockProps } from './ObjectWork.ts';
import type { LastEntryState } from './readRecordState.ts';

interface Props extends FieldCheck, LastEntryState {
  readonly id: string;
  /** Whether the item is checked, with queued changes applied. */
  readonly completed: boolean;
  readonly isFolded: boolean;
  /** Keeps the row in place after its state has changed. */
  readonly onHold: (id: string) => void;
  readonly isBusy: boolean;
  readonly projectId: string;
  readonly objectId: string;
  readonly kind: WorkObjectKind;
  readonly queueFieldWrite: FieldWrites['queueFieldWrite'];
  readonly onComment: BlockProps['onComment'];
}

/**
 * One checklist item. Shows a change as soon as it is stored, before the rest of the screen updates. Takes only
 * primitives and stable functions as props, so that checking one item doesn't rerender the others.
 */
export const FieldCheckRow = memo(function FieldCheckRow(props: Props) {
  const { id, operationType, recordId, code, label, about, isReadOnly = false, version } = props;
  const { isFolded, onHold, isBusy, projectId, objectId, kind, queueFieldWrite, onComment } = props;

  const [stored, setStored] = useState<Pick<Props, 'completed' | 'isPending' | 'refusal'>>();
  const { completed, isPending, refusal } = stored ?? props;

  async function write(isNowDone: boolean) {
    onHold(id);
    const { objectType, member } = CHECK_FORMS[operationType];
    const entry = { completed: isNowDone, isPending: true, refusal: undefined };
    await queueFieldWrite(
      {
        operationType,
        objectId: recordId,
        objectType,
        payload: { ...(code && { code }), [member]: isNowDone },
        baseVersion: version,
      },
      () => flushAndPaint(() => setStored(entry)),
    );
    // Keeps a newer change that has been stored in the meantime.
    setStored((shown) => (shown === entry ? undefined : shown));
  }

  const { photo, comment } = describeEvidence(props);
  return (
    <li className={isFolded ? 'folded' : undefined}>
      <CompletedFold completed={isFolded} label={label}>
        <div className="check-row">
          <label className={chooseLook({ isPending, refusal })}>
            <input
              type="checkbox"
              checked={completed}
              disabled={isBusy || isReadOnly}
              onChange={({ target }) => write(target.checked)}
            />
            <span>
              {softHyphens(label)}
              {about && <small>{about}</small>}
              <RecordBadge isPending={isPending} refusal={refusal} />
            </span>
          </label>
          {photo && !isReadOnly && (
            <PhotoQuickAdd
              projectId={projectId}
              objectId={objectId}
              kind={kind}
              {...photo}
              label={label}
              onComment={() => onComment(comment)}
            />
          )}
        </div>
      </CompletedFold>
    </li>
  );
});

/** A checked box is only green once the server has the change. */
function chooseLook({ isPending, refusal }: LastEntryState): string {
  if (refusal) return 'check refused';
  return isPending ? 'check waiting' : 'check';
}

interface Evidence {
  readonly photo?:
    | { readonly scope: PhotoScope }
    | { readonly type: PhotoScope['type']; readonly code?: string };
  readonly comment: CommentScopeKey;
}

/** The scope for photos of the item and comments on it. */
function describeEvidence({ operationType, recordId, code }: FieldCheck): Evidence {
  const evidence: Record<CheckType, Evidence> = {
    KVZ_CHECKLIST: { photo: { type: 'KVZ_CHECKLIST', code }, comment: `itemCode:${code}` },
    KVZ_LABEL: { comment: '' },
    MUFFE_CHECKLIST: { photo: { type: 'MUFFE_CHECKLIST', code }, comment: `checklistCode:${code}` },
    MUFFE_DIRECTION: {
      photo: { scope: { type: 'MUFFE_DIRECTION', workId: recordId } },
      comment: `workId:${recordId}`,
    },
    POP_INSTALLATION: { photo: { type: 'POP_INSTALLATION' }, comment: '' },
  };
  return evidence[operationType];
}
