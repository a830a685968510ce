import type { QueryClient } from '@tanstack/react-query';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { cableAllocationsQuery } from '../../editing/cables/cableQueries.ts';
import { muffeWorkspaceQuery } from '../../splice-plans/muffeWorkspaceQuery.ts';
import { muffeSplicesQuery, popSplicesQuery } from '../../splice-plans/planSplices.ts';
import { popWorkspaceQuery } from '../../splice-plans/popWorkspaceQuery.ts';
import { askedAnew } from '../../splice-plans/ranges/requireFreeTubes.ts';
import { wasApproved } from '../../splice-plans/wasApproved.ts';

/** A tube of a cabinet's cable that has a splice at the closure or POP at the other end, or may have one. */
export interface UsedTube {
  readonly number: number;
  /** Name of the closure or POP. Empty if it couldn't be determined. */
  readonly place: string;
  /** The splice is in a draft, in the approved plan, or completed. 'unclear' if there may or may not be one. */
  readonly state: 'draft' | 'planned' | 'done' | 'unclear';
}

interface Place {
  readonly projectId: string;
  readonly cable: PlanningCable;
}

/**
 * Returns those of the given tubes that have a splice. If this can't be fetched, returns them as 'unclear', so that
 * the user can still save.
 */
export async function findUsedTubes(
  cache: QueryClient,
  place: Place,
  numbers: readonly number[],
): Promise<readonly UsedTube[]> {
  if (numbers.length === 0) return [];
  const isWanted = ({ number }: UsedTube) => numbers.includes(number);
  const unclear = numbers.map((number): UsedTube => ({ number, place: '', state: 'unclear' }));
  const [inForce, drafted] = await Promise.all([
    listInForce(cache, place).catch(() => unclear),
    listDrafted(cache, place).catch(() => unclear),
  ]);
  const known = new Set(inForce.map(({ number }) => number));
  const others = drafted.filter(({ number }) => !known.has(number));
  return [...inForce, ...others].filter(isWanted).toSorted((a, b) => a.number - b.number);
}

async function listInForce(cache: QueryClient, { projectId, cable }: Place): Promise<readonly UsedTube[]> {
  const { plans } = await cache.fetchQuery({
    ...cableAllocationsQuery({ projectId, id: cable.id }),
    ...askedAnew,
  });
  const used = await Promise.all(
    plans.map(async ({ planId, ownerType, ownerLabel, assigned }) => {
      if (assigned.length === 0) return [];
      const splices =
        ownerType === 'POP'
          ? await cache.fetchQuery({ ...popSplicesQuery(projectId, planId), ...askedAnew })
          : await cache.fetchQuery({ ...muffeSplicesQuery(projectId, planId), ...askedAnew });
      const done = splices
        .filter(({ progress }) => progress.completed)
        .flatMap((splice) => ('sourceTube' in splice ? [splice.sourceTube] : [splice.source, splice.target]))
        .flatMap(({ connectionId, number }) => (connectionId === cable.id ? [number] : []));
      const place = cleanLabel(ownerLabel, '');
      return assigned.map((number): UsedTube => {
        return { number, place, state: done.includes(number) ? 'done' : 'planned' };
      });
    }),
  );
  return used.flat();
}

async function listDrafted(cache: QueryClient, { projectId, cable }: Place): Promise<readonly UsedTube[]> {
  const used = await Promise.all(
    cable.ends.map(async ({ endpoint: { id, type, label } }) => {
      if (type === 'KVZ') return [];
      const { plan, assignments, tubes } =
        type === 'POP'
          ? await cache.fetchQuery({ ...popWorkspaceQuery({ projectId, popId: id }), ...askedAnew })
          : await cache.fetchQuery({ ...muffeWorkspaceQuery(projectId, id), ...askedAnew });
      // `listInForce` lists the splices of approved plans.
      if (!plan || wasApproved(plan)) return [];
      const state = plan.status === 'DRAFT' ? 'draft' : 'unclear';
      const spliced = new Set(
        assignments.flatMap((splice) =>
          'targetTubeId' in splice ? [splice.sourceTubeId, splice.targetTubeId] : [splice.sourceTubeId],
        ),
      );
      const place = cleanLabel(label, '');
      return tubes
        .filter((tube) => tube.connectionId === cable.id && spliced.has(tube.id))
        .map(({ number }): UsedTube => ({ number, place, state }));
    }),
  );
  return used.flat();
}
