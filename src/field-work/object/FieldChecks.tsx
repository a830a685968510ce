import { FieldCheckRow } from './FieldCheckRow.tsx';
import { isTicked } from './isTicked.ts';
import type { FieldCheck } from './listFieldChecks.ts';
import type { BlockProps } from './ObjectWork.ts';
import { readRecordState } from './readRecordState.ts';

interface Props extends BlockProps {
  readonly checks: readonly FieldCheck[];
}

/** Lines to tick, each with its newest value: the queued one, else the package's. */
export function FieldChecks({ checks, work, writes, isBusy, onComment }: Props) {
  const { stored, object } = work;
  return (
    <ul className="rows checks">
      {checks.map((check) => (
        <FieldCheckRow
          key={`${check.recordId}|${check.code}`}
          {...check}
          isDone={isTicked(check, work)}
          {...readRecordState(work, check.operationType, check.recordId, check.code)}
          isBusy={isBusy}
          projectId={stored.project.id}
          objectId={object.id}
          kind={object.kind}
          queueFieldWrite={writes.queueFieldWrite}
          onComment={onComment}
        />
      ))}
    </ul>
  );
}
