import { z } from 'zod';
import { apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import { PackageDrum } from '../core/contracts/offlinePackage.ts';

// The page of the company's stock shares this entry of the cache and reads more of it.
const StockWithDrums = z.looseObject({ drums: z.array(PackageDrum.loose()) });

/** The company's cable drums, whatever their state. */
export function cableDrumsQuery() {
  return {
    ...readQuery(queryKeys.materials(), apiPath`/materials/summary`, StockWithDrums),
    staleTime: 30_000,
    select: ({ drums }: z.infer<typeof StockWithDrums>) => drums,
  };
}
