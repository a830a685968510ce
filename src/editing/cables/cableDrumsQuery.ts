import type { MaterialsSummary } from '../../core/contracts/materials.ts';
import { materialsQuery } from './materialsQuery.ts';

/** All cable drums of the company, including empty and returned ones. */
export function cableDrumsQuery() {
  return {
    ...materialsQuery(),
    staleTime: 30_000,
    select: ({ drums }: MaterialsSummary) => drums,
  };
}
