import { ApiError } from '../../core/api/ApiError.ts';
import { FIBERS_PER_TUBE } from '../../core/contracts/cables.ts';
import type { PlanningContext, PlanningEvs } from '../../core/contracts/planning.ts';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';
import { parseGroupRange } from '../parseGroupRange.ts';
import { type ContextCable, type ContextTube, highestNumber, listPlanCables } from './planningContext.ts';

const MOST_GROUPS = 6;

export interface TrunkTubes {
  readonly cable: ContextCable;
  readonly tubes: readonly ContextTube[];
}

export interface PlacedTube {
  readonly tube: ContextTube;
  readonly position: PlanningEvs['positions'][number];
}

/** Returns the tubes of a range. Throws if an EVS can't take them. */
export function chooseTrunkTubes(context: PlanningContext, cableId: string, range: string): TrunkTubes {
  const cable = listPlanCables(context).find(({ id }) => id === cableId);
  if (!cable || context.plan.status !== 'DRAFT') throw new ApiError(400, 'INVALID_TUBE_MAPPING');
  const numbers = parseGroupRange(range, highestNumber(cable.tubes));
  if (numbers.length > MOST_GROUPS) throw new ApiError(400, 'EVS_POSITION_OCCUPIED');
  const tubes = numbers.map((wanted) => {
    const tube = cable.tubes.find(({ number }) => number === wanted);
    if (tube?.rezizCount !== FIBERS_PER_TUBE) throw new ApiError(400, 'INVALID_TUBE_MAPPING');
    return tube;
  });
  return { cable, tubes };
}

/**
 * Returns the pages of the cable's tube list that contain these tubes. The list is sorted by number and may have
 * gaps.
 */
export function listTubePages({ cable, tubes }: TrunkTubes): number[] {
  const numbers = cable.tubes.map(({ number }) => number).sort((a, b) => a - b);
  const pages = tubes.map(({ number }) => Math.floor(numbers.indexOf(number) / PAGE_SIZE) + 1);
  return [...new Set(pages)];
}

/** Assigns a free position to each tube, cassette by cassette. */
export function placeTubes(
  tubes: readonly ContextTube[],
  { positions }: Pick<PlanningEvs, 'positions'>,
): PlacedTube[] {
  const free = positions
    .filter(({ state }) => state === 'FREE')
    .sort((a, b) => a.cassetteNumber - b.cassetteNumber || a.code.localeCompare(b.code));
  return tubes.map((tube, index) => {
    const position = free[index];
    if (!position) throw new ApiError(409, 'EVS_POSITION_OCCUPIED');
    return { tube, position };
  });
}
