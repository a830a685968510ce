import type { ObjectEditInfo } from '../../src/core/contracts/editing.ts';
import { found } from '../Refusal.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import type { RecordRef } from '../views/objectReference.ts';
import { userRef } from '../views/people.ts';
import { nameRecords } from './nameRecords.ts';
import { openObject } from './openObject.ts';

/** The whole history stands in the project's log. */
const shownEntries = 100;

/** An object as the edit dialog reads it. */
export function editInfo(
  store: Store,
  project: ProjectRecord,
  user: UserRecord,
  thing: RecordRef,
): ObjectEditInfo {
  const { read, metadata } = found(openObject(project, thing));
  const row = read();
  const history = project.activity
    .filter(
      ({ objectId, changes }) =>
        objectId === thing.objectId ||
        // What is measured at a cable's end is told at the cable, with the side.
        (objectId === row.connectionId && changes?.side === row.side),
    )
    .slice(-shownEntries)
    .reverse()
    .map(({ id, action, createdAt, actorId, changes }) => {
      return { id, action, createdAt, actor: userRef(store, actorId), changes };
    });
  return {
    row,
    fields: [...metadata.fields],
    choices: nameRecords(store, project, [row, history]),
    canEdit: user.role === 'ADMIN',
    manual: project.sourceCorrections.get(thing.objectId) ?? null,
    history,
  };
}
