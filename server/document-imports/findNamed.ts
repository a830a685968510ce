import type { FieldValues } from '../../src/core/contracts/editing.ts';
import { APPLICATION_KINDS, type ApplicationKind } from '../../src/core/contracts/importApplication.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { plainName } from '../documents/isSameObject.ts';
import type { ApplicationItemRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { existingKey, listExisting } from './existingObjects.ts';
import { nameOf } from './nameOf.ts';

/**
 * Returns the key of the object with this name. Undefined if there is none, or if the name is ambiguous. `owner`
 * limits the search to objects within the manhole, POP or bundle of this name.
 */
export type FindNamed = (
  kinds: readonly ApplicationKind[],
  name: unknown,
  owner?: unknown,
) => string | undefined;

/** Searches planned objects first, then the objects of the project. */
export function namedIn(project: ProjectRecord, items: readonly ApplicationItemRecord[]): FindNamed {
  const describe = (kind: ApplicationKind, key: string, fields: FieldValues, owner: unknown) => {
    return { kind, key, name: plainName(nameOf(fields)), owner: plainName(owner) };
  };
  const planned = items.map(({ id, objectType, fields }) =>
    describe(
      objectType,
      id,
      fields,
      fields.schachtNumber ?? fields.popDesignation ?? fields.bundleDesignation,
    ),
  );
  const existing = APPLICATION_KINDS.flatMap((kind) =>
    listExisting(project, kind).map(({ id, fields, ownerLabel }) =>
      describe(kind, existingKey(kind, id), fields, ownerLabel),
    ),
  );
  const sources = [planned, existing].map((known) => groupBy(known, (one) => one.name));
  return (kinds, name, owner) => {
    const wanted = plainName(name);
    if (wanted === '') return undefined;
    for (const byName of sources) {
      const named = (byName.get(wanted) ?? []).filter((one) => kinds.includes(one.kind));
      const there = owner ? named.filter((one) => one.owner === plainName(owner)) : named;
      if (there.length > 0) return there.length === 1 ? there[0]?.key : undefined;
    }
    return undefined;
  };
}
