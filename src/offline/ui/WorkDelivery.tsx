import { useUndelivered } from '../hooks/useUndelivered.ts';
import { RecordBadge } from './RecordBadge.tsx';

interface Props {
  readonly projectId: string;
  /** Absent: anywhere in the project. */
  readonly objectId?: string;
}

/** Beside a state and progress, which are the server's: whether something recorded there still waits on the device. */
export function WorkDelivery({ projectId, objectId }: Props) {
  const { isWaiting, refused } = useUndelivered(projectId, objectId);
  return <RecordBadge isPending={isWaiting} refusal={refused?.syncStatus} />;
}
