import type { ObjectEditInfo } from '../../src/core/contracts/editing.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { userRef } from '../views/people.ts';
import { nameRecords } from './nameRecords.ts';
import { type ObjectName, openObject } from './openObject.ts';

/** The whole history stands in the project's log. */
const shownEntries = 100;

/** An object as the edit dialog reads it. */
export function editInfo(
  store: Store,
  project: ProjectRecord,
  user: UserRecord,
  name: ObjectName,
): ObjectEditInfo {
  const { read, metadata } = openObject(project, name);
  const row = read();
  const history = project.activity
    .filter(({ objectId }) => objectId === name.id)
    .slice(-shownEntries)
    .reverse()
    .map(({ id, action, createdAt, actorId, changes }) => {
      return { id, action, createdAt, actor: userRef(store, actorId), changes };
    });
  return {
    row,
    fields: [...(metadata?.fields ?? [])],
    choices: nameRecords(store, project, [row, history]),
    canEdit: user.role === 'ADMIN',
    manual: project.sourceCorrections.get(name.id) ?? null,
    history,
  };
}
