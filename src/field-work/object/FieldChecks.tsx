import { useOpenLines } from '../../core/ui/useOpenLines.ts';
import { FieldCheckRow } from './FieldCheckRow.tsx';
import { isTicked } from './isTicked.ts';
import type { FieldCheck } from './listFieldChecks.ts';
import type { BlockProps } from './ObjectWork.ts';
import { readRecordState } from './readRecordState.ts';

interface Props extends BlockProps {
  readonly checks: readonly FieldCheck[];
}

/** A checklist with queued changes applied. Items that were done before the page was opened are folded away. */
export function FieldChecks({ checks, work, writes, isBusy, onComment }: Props) {
  const { stored, object } = work;
  const rows = checks.map((check) => ({
    ...check,
    id: `${check.recordId}|${check.code}`,
    completed: isTicked(check, work),
  }));
  const { isOpen, hold } = useOpenLines(rows, object.id);
  return (
    <ul className="rows checks">
      {rows.map((check) => (
        <FieldCheckRow
          key={check.id}
          {...check}
          isFolded={!isOpen(check)}
          onHold={hold}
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
