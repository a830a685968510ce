/** Where an operation stands in the queue, or among what somebody has to look at. */
export function queueEntryPath(
  screen: 'queue' | 'conflicts',
  projectId: string,
  operationId: string,
): string {
  return `/offline?screen=${screen}&project=${projectId}#${operationId}`;
}
