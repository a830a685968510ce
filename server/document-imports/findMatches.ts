import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ApplicationKind } from '../../src/core/contracts/importApplication.ts';
import { plainName } from '../documents/isSameObject.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type ExistingObject, listExisting } from './existingObjects.ts';
import type { FindReferred } from './findReferred.ts';
import { nameOf } from './nameOf.ts';

interface Match {
  readonly existing: ExistingObject;
  /** It has the same name at the same place, and not only the same address. */
  readonly isSame: boolean;
}

type FindMatches = (kind: ApplicationKind, fields: FieldValues) => Match[];

/** Names are unique within these. */
const ownerFields = ['schachtKey', 'bundleKey', 'ownerKey', 'sourceCableKey'];

/** What in the project may be the same as a proposed object. */
export function matchesIn(project: ProjectRecord, refer: FindReferred): FindMatches {
  const describe = (fields: FieldValues) => ({
    identity: identityOf(fields, refer),
    address: plainName(fields.address),
  });
  const describeAll = (kind: ApplicationKind) =>
    listExisting(project, kind).map((existing) => ({ existing, ...describe(existing.fields) }));
  const lists = new Map<ApplicationKind, ReturnType<typeof describeAll>>();
  return (kind, fields) => {
    const list = lists.get(kind) ?? describeAll(kind);
    lists.set(kind, list);
    const { identity, address } = describe(fields);
    return list.flatMap(({ existing, ...known }) => {
      const isSame = identity !== undefined && known.identity === identity;
      const isAtAddress = address !== '' && known.address === address;
      return isSame || isAtAddress ? [{ existing, isSame }] : [];
    });
  };
}

/** Two objects of a kind can't have the same. Undefined where a name is missing. */
export function identityOf(fields: FieldValues, refer: FindReferred): string | undefined {
  const name = plainName(nameOf(fields) || fields.sourceTube);
  if (name === '') return undefined;
  return [...ownerFields.map((field) => refer(fields[field])?.key ?? ''), name].join(' ');
}
