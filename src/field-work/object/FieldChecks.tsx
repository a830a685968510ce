import { FieldCheckRow } from './FieldCheckRow.tsx';
import type { FieldCheck } from './listFieldChecks.ts';
import { CHECK_FORMS } from './listFieldChecks.ts';
import type { BlockProps, ObjectWork } from './ObjectWork.ts';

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
          {...readCheck(check, work)}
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

export function readCheck(
  { operationType, recordId, code, isDone }: FieldCheck,
  { latest }: Pick<ObjectWork, 'latest'>,
) {
  const operation = latest(operationType, recordId, code);
  const payload: Readonly<Record<string, unknown>> = operation?.wire.payload ?? {};
  const queued = payload[CHECK_FORMS[operationType].member];
  return {
    isDone: typeof queued === 'boolean' ? queued : isDone,
    isPending: operation !== undefined && operation.syncStatus !== 'SYNCED',
  };
}
