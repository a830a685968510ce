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

/**
 * Explains why a splice couldn't be saved. If the splice waits for a cabinet, the text comes from the device's
 * package, since the server's error doesn't name the cabinet.
 */
export function SpliceErrorAlert({ projectId, assignmentId, error }: Props) {
  const stored = findStoredPackage(useOfflineData(), projectId);
  const isWaiting = error instanceof ApiError && error.code === 'WORK_KVZ_NOT_READY';
  if (!isWaiting) return <ErrorAlert error={error} />;
  return <p role="alert">{describeSpliceBlock(error.code, stored, assignmentId)}</p>;
}
