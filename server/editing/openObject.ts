import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { RecordRef } from '../views/objectReference.ts';
import { cableKinds } from './cableKinds.ts';
import type { EditedObject, EditKind } from './EditKind.ts';
import { placeKinds } from './placeKinds.ts';
import { planKinds } from './planKinds.ts';

const editKinds: Partial<Record<EntityKind, EditKind>> = { ...placeKinds, ...cableKinds, ...planKinds };

/** Opens an object for editing. Undefined if it doesn't exist or its kind has nothing to edit. */
export function openObject(project: ProjectRecord, { kind, objectId }: RecordRef): EditedObject | undefined {
  return editKinds[kind]?.(project, objectId);
}
