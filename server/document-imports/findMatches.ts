import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ApplicationKind } from '../../src/core/contracts/importApplication.ts';
import { plainName } from '../documents/isSameObject.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type ExistingObject, listExisting } from './existingObjects.ts';
import type { FindReferred } from './findReferred.ts';
import { nameOf } from './nameOf.ts';

interface Match {
  readonly existing: ExistingObject;
  /** Whether name and location match, and not only the address. */
  readonly isSame: boolean;
}

type FindMatches = (kind: ApplicationKind, fields: FieldValues) => Match[];

/** Fields with the object within which a name is unique. */
const ownerFields = ['schachtKey', 'bundleKey', 'ownerKey', 'sourceCableKey'];

/** Returns a function that finds existing objects which may be the same as a proposed one. */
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

/** Identifies an object among those of its kind. Undefined if its name is missing. */
export function identityOf(fields: FieldValues, refer: FindReferred): string | undefined {
  const name = plainName(nameOf(fields) || fields.sourceTube);
  if (name === '') return undefined;
  return [...ownerFields.map((field) => refer(fields[field])?.key ?? ''), name].join(' ');
}
