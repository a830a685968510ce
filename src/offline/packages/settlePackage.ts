import type { z } from 'zod';
import {
  FieldPlan,
  type ObjectSnapshot,
  OfflinePackage,
  PackageCable,
  SnapshotData,
} from '../../core/contracts/offlinePackage.ts';
import { WorkObject } from '../../core/contracts/work.ts';
import { oncePerObject } from './oncePerObject.ts';

/**
 * The package as this build reads it. Where the server says null, a record has nothing of that name or an empty list,
 * unless its contract knows null as a word of its own. A snapshot without data is none.
 */
export function settlePackage<Package extends OfflinePackage>(offlinePackage: Package): Package {
  const settled = settle(OfflinePackage, offlinePackage);
  return {
    ...settled,
    objects: settled.objects.map((object) => settle(WorkObject, object)),
    snapshots: settled.snapshots.filter(({ data }) => data).map(settleSnapshot),
    cables: settled.cables.map((cable) => settle(PackageCable, cable)),
  };
}

function settleSnapshot(snapshot: ObjectSnapshot): ObjectSnapshot {
  const data = settle(SnapshotData, snapshot.data);
  const { fieldPlan } = data;
  return { ...snapshot, data: fieldPlan ? { ...data, fieldPlan: settle(FieldPlan, fieldPlan) } : data };
}

function settle<Settled extends object>(contract: z.ZodObject, record: Settled): Settled {
  const gaps = listMembers(contract).filter(({ name, knowsNull, nothing }) => {
    const value = record[name as keyof Settled];
    return value === null ? !knowsNull : value === undefined && nothing !== undefined;
  });
  if (gaps.length === 0) return record;
  return { ...record, ...Object.fromEntries(gaps.map(({ name, nothing }) => [name, nothing])) };
}

const listMembers = oncePerObject(({ shape }: z.ZodObject) =>
  Object.entries(shape).map(([name, type]) => {
    const [absent, empty] = [undefined, []].map((value) => type.safeParse(value));
    return {
      name,
      knowsNull: type.safeParse(null).data === null,
      nothing: absent?.success ? absent.data : empty?.data,
    };
  }),
);
