import { ApiError } from '../../core/api/ApiError.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { describeSpliceBlock } from '../../offline/work/describeSpliceBlock.ts';

interface Props {
  readonly projectId: string;
  readonly assignmentId: string;
  readonly error: unknown;
}

/** Why a splice couldn't be recorded. The server names no cabinet that it waits for; the device knows it. */
export function SpliceErrorAlert({ projectId, assignmentId, error }: Props) {
  const stored = findStoredPackage(useOfflineData(), projectId);
  const isWaiting = error instanceof ApiError && error.code === 'WORK_KVZ_NOT_READY';
  if (!isWaiting) return <ErrorAlert error={error} />;
  return <p role="alert">{describeSpliceBlock(error.code, stored, assignmentId)}</p>;
}
