import { z } from 'zod';
import { lazySchema } from '../../core/contracts/lazySchema.ts';
import {
  OfflinePackage,
  PackageCable,
  PackageObject,
  SnapshotData,
} from '../../core/contracts/offlinePackage.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { memoizeByReference } from './memoizeByReference.ts';

/** The package without its long lists, whose records are normalized one by one. */
const PackageFrame = lazySchema(() => OfflinePackage.omit({ objects: true, snapshots: true, cables: true }));

/**
 * Normalizes a package to the contracts of this build. A malformed value is dropped alone, not with its row as in
 * other answers. Only snapshots without data and splices without id or progress are removed completely.
 */
export function normalizePackage<Package extends OfflinePackage>(offlinePackage: Package): Package {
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
 * Normalizes each member. A malformed value, or a null that the contract doesn't accept, becomes the contract's
 * value for a missing member, such as an empty list.
 */
function settle<Settled extends object>(contract: z.ZodObject, record: Settled): Settled {
  const settled = { ...record } as Record<string, unknown>;
  for (const { name, type, knowsNull, nothing } of listMembers(contract)) {
    const value = settled[name];
    if (value === nothing || (value === null && knowsNull)) continue;
    settled[name] = value == null ? nothing : (readParts(type, value) ?? nothing);
  }
  return settled as Settled; // Safe: each member was parsed with its contract, at least in part.
}

/**
 * Parses a value part by part if it can't be parsed as a whole. Keeps ids and codes that this build doesn't know.
 */
function readParts(contract: z.ZodType, value: unknown): unknown {
  const read = tryAnswer(contract, value);
  if (read.success) return read.data;
  const type = unwrap(contract);
  if (type instanceof z.ZodArray && Array.isArray(value)) return readRows(type, value);
  if (typeof value === 'object') {
    return type instanceof z.ZodObject && value && !Array.isArray(value) ? settle(type, value) : undefined;
  }
  const isOfOtherType = read.error.issues.some(({ code }) => code === 'invalid_type' || code === 'custom');
  // Keeps a number outside the contract's limits, which may have come as text.
  if (type instanceof z.ZodNumber) return isOfOtherType ? undefined : Number(value);
  if (typeof value === 'number') return readParts(contract, String(value));
  return isOfOtherType ? undefined : value;
}

/**
 * Unreadable rows become null if the contract allows it: a cable's `endpoints`, for example, must keep their
 * positions.
 */
function readRows(list: z.ZodArray, rows: readonly unknown[]): unknown[] {
  const element = list.element as z.ZodType; // The cast is safe: all contracts are built from `ZodType`.
  const empty = element.safeParse(null).data;
  return rows.map((row) => readParts(element, row) ?? empty).filter((row) => row !== undefined);
}

function unwrap(type: unknown): unknown {
  if (type instanceof z.ZodPipe) return unwrap(type.out);
  return type instanceof z.ZodOptional || type instanceof z.ZodNullable ? unwrap(type.unwrap()) : type;
}

const listMembers = memoizeByReference(({ shape }: z.ZodObject) =>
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
