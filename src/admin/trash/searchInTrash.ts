import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { TrashedProject } from '../../core/contracts/projectTrash.ts';

/**
 * Finds out whether a move to the trash or a restore was stored, by checking whether the project is in the trash.
 */
export function searchInTrash(projectId: string, isExpectedThere: boolean) {
  const wholeTrash = readAllQuery(queryKeys.trash('all'), apiPath`/project-trash`, TrashedProject);
  return searchChange(
    wholeTrash,
    (projects) => projects.some(({ id }) => id === projectId) === isExpectedThere,
  );
}
