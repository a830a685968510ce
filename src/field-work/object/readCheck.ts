import { CHECK_FORMS, type FieldCheck } from './listFieldChecks.ts';
import type { ObjectWork } from './ObjectWork.ts';

/** How a check stands: as the last queued tick says, else as the package has it. */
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
