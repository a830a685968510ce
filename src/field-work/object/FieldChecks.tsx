import { useStandingIds } from '../../core/ui/useStandingIds.ts';
import { FieldCheckRow } from './FieldCheckRow.tsx';
import { isTicked } from './isTicked.ts';
import type { FieldCheck } from './listFieldChecks.ts';
import type { BlockProps } from './ObjectWork.ts';
import { readRecordState } from './readRecordState.ts';

interface Props extends BlockProps {
  readonly checks: readonly FieldCheck[];
}

/** Lines to tick, each with its newest value: the queued one, else the package's. What was done before is folded away. */
export function FieldChecks({ checks, work, writes, isBusy, onComment }: Props) {
  const { stored, object } = work;
  const rows = checks.map((check) => ({
    ...check,
    id: `${check.recordId}|${check.code}`,
    isDone: isTicked(check, work),
  }));
  const standing = useStandingIds(
    rows.filter(({ isDone }) => !isDone).map(({ id }) => id),
    object.id,
  );
  return (
    <ul className="rows checks">
      {rows.map(({ id, ...check }) => (
        <FieldCheckRow
          key={id}
          {...check}
          isFolded={!standing.has(id)}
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
