import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { toFileName } from './toFileName.ts';

/**
 * Projects may share a name. The oldest gets a folder with that name, the others get folders with their id
 * appended.
 */
export function nameProjectFolder({ records }: Pick<Store, 'records'>, project: ProjectRecord): string {
  const { id, companyId, name } = project;
  const alike = [...records.projects.values()].find(
    (other) => other.companyId === companyId && toFileName(other.name) === toFileName(name),
  );
  return alike === undefined || alike.id === id ? name : `${name} ${id}`;
}
