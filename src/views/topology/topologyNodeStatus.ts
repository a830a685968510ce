import type { TopologyNodeStatus } from './TopologyModel.ts';

const statusByWord: Readonly<Record<string, TopologyNodeStatus>> = {
  COMPLETED: 'COMPLETED',
  DONE: 'COMPLETED',
  COMPLETED_WITH_ISSUES: 'ISSUES',
  BLOCKED: 'ISSUES',
  ISSUES: 'ISSUES',
  IN_PROGRESS: 'IN_PROGRESS',
  ACTIVE: 'IN_PROGRESS',
};

/** Converts the server's status. If it isn't in the list above, the progress determines the status. */
export function topologyNodeStatus(word: string, percent: number | null): TopologyNodeStatus {
  const status = statusByWord[word.toUpperCase()];
  if (status) return status;
  if (percent === null || percent <= 0) return 'NOT_STARTED';
  return percent >= 100 ? 'COMPLETED' : 'IN_PROGRESS';
}
