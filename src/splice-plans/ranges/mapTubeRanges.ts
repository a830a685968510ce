import type { PlanningContext } from '../../core/contracts/planning.ts';
import { type GroupPair, pairGroupRanges } from '../pairGroupRanges.ts';
import { rangeError } from '../parseGroupRange.ts';
import { type ContextCable, highestNumber, listPlanCables } from './planningContext.ts';

const MOST_PAIRS = 100;

export interface TubeRanges {
  readonly sourceCableId: string;
  readonly sourceRange: string;
  readonly targetCableId: string;
  readonly targetRange: string;
}

export interface TubeMapping {
  readonly source: ContextCable;
  readonly target: ContextCable;
  readonly pairs: readonly MappedPair[];
}

interface MappedPair extends GroupPair {
  readonly sourceTubeId: string;
  readonly targetTubeId: string;
  readonly rezizCount: number;
}

/**
 * Maps the chosen tubes of the incoming cable to those of the outgoing one. Doesn't check whether they are free.
 */
export function mapTubeRanges(context: PlanningContext, ranges: TubeRanges): TubeMapping {
  const source = listPlanCables(context, 'INCOMING').find(({ id }) => id === ranges.sourceCableId);
  const target = listPlanCables(context, 'OUTGOING').find(({ id }) => id === ranges.targetCableId);
  if (!source || !target || source === target || context.plan.status !== 'DRAFT') {
    throw rangeError('INVALID_RANGE');
  }
  const pairs = pairGroupRanges(
    ranges.sourceRange,
    ranges.targetRange,
    highestNumber(source.tubes),
    highestNumber(target.tubes),
  ).map((pair) => withTubes(pair, source, target));
  if (pairs.length > MOST_PAIRS) throw rangeError('BATCH_LIMIT');
  return { source, target, pairs };
}

function withTubes(pair: GroupPair, source: ContextCable, target: ContextCable): MappedPair {
  const sourceTube = source.tubes.find(({ number }) => number === pair.sourceNumber);
  const targetTube = target.tubes.find(({ number }) => number === pair.targetNumber);
  if (
    !sourceTube ||
    !targetTube ||
    sourceTube.rezizCount < 1 ||
    sourceTube.rezizCount !== targetTube.rezizCount
  ) {
    throw rangeError('GROUP_CAPACITY');
  }
  const { rezizCount } = sourceTube;
  return { ...pair, sourceTubeId: sourceTube.id, targetTubeId: targetTube.id, rezizCount };
}
