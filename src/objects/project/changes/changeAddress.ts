/** The page of a project's technical changes, or of one of them. */
export function changeAddress(projectId: string, changeId?: string): string {
  const query = new URLSearchParams({ tab: 'technicalChanges', ...(changeId && { change: changeId }) });
  return `/projects/${projectId}?${query}`;
}
