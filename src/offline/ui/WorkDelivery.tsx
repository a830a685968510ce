import { useUndelivered } from '../hooks/useUndelivered.ts';
import { RecordBadge } from './RecordBadge.tsx';

interface Props {
  readonly projectId: string;
  /** If absent, any work in the project counts. */
  readonly objectId?: string;
}

/** Marks undelivered work. Shown beside a state or progress, which are always the server's. */
export function WorkDelivery({ projectId, objectId }: Props) {
  const { isWaiting, refused } = useUndelivered(projectId, objectId);
  return <RecordBadge isPending={isWaiting} refusal={refused?.syncStatus} />;
}
