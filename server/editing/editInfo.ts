import type { ObjectEditInfo } from '../../src/core/contracts/editing.ts';
import { found } from '../Refusal.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import type { RecordRef } from '../views/objectReference.ts';
import { userRef } from '../views/people.ts';
import { nameRecords } from './nameRecords.ts';
import { openObject } from './openObject.ts';

/** The dialog shows only the latest entries. The project's log contains the whole history. */
const shownEntries = 100;

/** An object with its editable fields and its history, for the edit dialog. */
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
        // Measurements at a cable's end are logged at the cable, with the side of the end.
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
