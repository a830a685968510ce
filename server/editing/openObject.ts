import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import { found } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { cableKinds } from './cableKinds.ts';
import type { EditedObject, EditKind } from './EditKind.ts';
import { placeKinds } from './placeKinds.ts';
import { planKinds } from './planKinds.ts';

const editKinds: Partial<Record<EntityKind, EditKind>> = { ...placeKinds, ...cableKinds, ...planKinds };

export interface ObjectName {
  readonly kind: EntityKind;
  readonly id: string;
}

/** An object of any kind; 404 for a kind that has nothing to edit. */
export function openObject(project: ProjectRecord, { kind, id }: ObjectName): EditedObject {
  return found(editKinds[kind]?.(project, id));
}
