import type { z } from 'zod';
import { madeOnUse } from '../../core/contracts/madeOnUse.ts';
import {
  FieldPlan,
  type ObjectSnapshot,
  OfflinePackage,
  PackageCable,
  PackageDrum,
  SnapshotData,
} from '../../core/contracts/offlinePackage.ts';
import { readListing, tryAnswer } from '../../core/contracts/readAnswer.ts';
import { WorkObject } from '../../core/contracts/work.ts';
import { oncePerObject } from './oncePerObject.ts';

/** The package but for the long lists, whose records are settled one by one. */
const PackageFrame = madeOnUse(() =>
  OfflinePackage.omit({ objects: true, snapshots: true, cables: true, cableDrums: true }),
);

/**
 * The package as this build reads it: as every answer is read, but for what can't be read. That stays as it came, since
 * crews can work beside an odd label. A snapshot without data is none.
 */
export function settlePackage<Package extends OfflinePackage>(offlinePackage: Package): Package {
  const { objects, snapshots, cables, cableDrums } = offlinePackage;
  return {
    ...settle(PackageFrame, offlinePackage),
    objects: (objects ?? []).map((object) => settle(WorkObject, object, ['assignments'])),
    snapshots: (snapshots ?? []).filter(({ data }) => data).map(settleSnapshot),
    cables: (cables ?? []).map((cable) => settle(PackageCable, cable)),
    cableDrums: cableDrums?.map((drum) => settle(PackageDrum, drum)),
  };
}

function settleSnapshot(snapshot: ObjectSnapshot): ObjectSnapshot {
  const { data } = snapshot;
  const fieldPlan = data.fieldPlan && settle(FieldPlan, data.fieldPlan);
  return { ...snapshot, data: settle(SnapshotData, fieldPlan ? { ...data, fieldPlan } : data) };
}

/**
 * Where the server says null, a record has nothing of that name or an empty list, unless its contract knows null as a
 * word of its own. Rows of `listings` that can't be read are left out.
 */
function settle<Settled extends object>(
  contract: z.ZodObject,
  record: Settled,
  listings: readonly string[] = [],
): Settled {
  const settled = { ...record } as Record<string, unknown>;
  for (const { name, type, knowsNull, nothing } of listMembers(contract)) {
    const value = settled[name];
    if (value === nothing || (value === null && knowsNull)) continue;
    if (value === undefined || value === null) settled[name] = nothing;
    else if (listings.includes(name)) settled[name] = readListing(type, value).data;
    else settled[name] = tryAnswer(type, value).data ?? value;
  }
  return settled as Settled; // Each member is its contract's, or as it came.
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
