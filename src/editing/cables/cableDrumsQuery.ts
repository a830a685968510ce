import type { MaterialsSummary } from '../../core/contracts/materials.ts';
import { materialsQuery } from './materialsQuery.ts';

/** The company's cable drums, whatever their state. */
export function cableDrumsQuery() {
  return {
    ...materialsQuery(),
    staleTime: 30_000,
    select: ({ drums }: MaterialsSummary) => drums,
  };
}
