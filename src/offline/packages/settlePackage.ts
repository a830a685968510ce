import { z } from 'zod';
import { madeOnUse } from '../../core/contracts/madeOnUse.ts';
import {
  OfflinePackage,
  PackageCable,
  PackageObject,
  SnapshotData,
} from '../../core/contracts/offlinePackage.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { oncePerObject } from './oncePerObject.ts';

/** The package but for the long lists, whose records are settled one by one. */
const PackageFrame = madeOnUse(() => OfflinePackage.omit({ objects: true, snapshots: true, cables: true }));

/**
 * The package as this build reads it: as every answer is read, but that what can't be read costs itself alone. A snapshot
 * without data is none, nor is a splice without id or progress.
 */
export function settlePackage<Package extends OfflinePackage>(offlinePackage: Package): Package {
  const { objects, snapshots, cables } = offlinePackage;
  return {
    ...settle(PackageFrame, offlinePackage),
    objects: (objects ?? []).map(settleObject),
    snapshots: (snapshots ?? [])
      .filter(({ data }) => data)
      .map((snapshot) => ({ ...snapshot, data: settle(SnapshotData, snapshot.data) })),
    cables: (cables ?? []).map((cable) => settle(PackageCable, cable)),
  };
}

function settleObject(object: WorkObject): WorkObject {
  const settled = settle(PackageObject, object);
  return { ...settled, assignments: settled.assignments?.filter(({ id, progress }) => id && progress) };
}

/**
 * Where the server says null, a record has nothing of that name or an empty list, unless its contract knows null as a
 * word of its own.
 */
function settle<Settled extends object>(contract: z.ZodObject, record: Settled): Settled {
  const settled = { ...record } as Record<string, unknown>;
  for (const { name, type, knowsNull, nothing } of listMembers(contract)) {
    const value = settled[name];
    if (value === nothing || (value === null && knowsNull)) continue;
    settled[name] = value == null ? nothing : (readParts(type, value) ?? nothing);
  }
  return settled as Settled; // Each member is its contract's, or what could be read of it.
}

/** What can't be read as a whole is read by its parts. An id or a code that this build doesn't know stays as it came. */
function readParts(contract: z.ZodType, value: unknown): unknown {
  const read = tryAnswer(contract, value);
  if (read.success) return read.data;
  const type = unwrap(contract);
  if (type instanceof z.ZodArray && Array.isArray(value)) return readRows(type, value);
  if (typeof value === 'object') {
    return type instanceof z.ZodObject && value && !Array.isArray(value) ? settle(type, value) : undefined;
  }
  const isOfOtherType = read.error.issues.some(({ code }) => code === 'invalid_type' || code === 'custom');
  // A number outside its limits stays a number.
  if (type instanceof z.ZodNumber) return isOfOtherType ? undefined : Number(value);
  if (typeof value === 'number') return readParts(contract, String(value));
  return isOfOtherType ? undefined : value;
}

/** Rows whose places count, as those of a cable's ends, may be null. */
function readRows(list: z.ZodArray, rows: readonly unknown[]): unknown[] {
  const element = list.element as z.ZodType; // As all contracts.
  const empty = element.safeParse(null).data;
  return rows.map((row) => readParts(element, row) ?? empty).filter((row) => row !== undefined);
}

function unwrap(type: unknown): unknown {
  if (type instanceof z.ZodPipe) return unwrap(type.out);
  return type instanceof z.ZodOptional || type instanceof z.ZodNullable ? unwrap(type.unwrap()) : type;
}

const listMembers = oncePerObject(({ shape }: z.ZodObject) =>
  Object.entries(shape).map(([name, type]) => {
    const [absent, empty] = [undefined, []].map((value) => type.safeParse(value));
    return {
      name,
      type: type as z.ZodType,
      knowsNull: type.safeParse(null).data === null,
      nothing: absent?.success ? absent.data : empty?.data,
    };
  }),
);
