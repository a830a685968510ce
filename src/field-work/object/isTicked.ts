import { CHECK_FORMS, type FieldCheck } from './listFieldChecks.ts';
import type { ObjectWork } from './ObjectWork.ts';

/** Whether an item is checked, according to the latest queued change or else the package. */
export function isTicked(
  { operationType, recordId, code, isDone }: FieldCheck,
  { latest }: Pick<ObjectWork, 'latest'>,
): boolean {
  const payload: Readonly<Record<string, unknown>> =
    latest(operationType, recordId, code)?.wire.payload ?? {};
  const queued = payload[CHECK_FORMS[operationType].member];
  return typeof queued === 'boolean' ? queued : isDone;
}
