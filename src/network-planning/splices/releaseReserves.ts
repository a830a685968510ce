/*
 * Releases reserves cable by cable and strictly in sequence, because each request carries the plan
 * version left by the one before. The tubes of a cable are fetched first to find the ids of their
 * reserves.
 */
import type { QueryClient } from '@tanstack/react-query';
import { z } from 'zod';
import { type Post, settleWrite } from '../../core/api/settleWrite.ts';
import { Version } from '../../core/contracts/fields.ts';
import type { PlanningTube } from '../../core/contracts/networkPlanning.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { type PlanPlace, planQueryOf } from '../../splice-plans/planKinds.ts';
import { allPlanTubesQuery } from '../../splice-plans/planTubes.ts';
import { releaseReserve } from '../../splice-plans/reserveTubes.ts';

interface Draft extends PlanPlace {
  readonly version: Version;
}

const Answer = z.object({ version: Version });

/**
 * Releases the reserves of the given tubes in a draft, one after another, as part of the write that `post` belongs
 * to. `onStep` receives the plan's version after each release.
 */
export async function releaseReserves(
  cache: QueryClient,
  post: Post,
  { version, ...plan }: Draft,
  tubes: readonly PlanningTube[],
  onStep: (version: Version) => void,
): Promise<void> {
  let current = version;
  for (const [connectionId, wanted] of groupBy(tubes, (tube) => tube.connectionId)) {
    const place = { ...plan, connectionId };
    const wantedIds = new Set(wanted.map(({ id }) => id));
    // With a `staleTime` of 0 the cached answer isn't reused, so the reserve ids are current.
    const planned = await cache.fetchQuery({ ...allPlanTubesQuery(place, current), staleTime: 0 });
    for (const { id, reserveId } of planned) {
      // Tubes without a reserve are skipped, so nothing is sent for them.
      if (!reserveId || !wantedIds.has(id)) continue;
      const answer = tryAnswer(
        Answer,
        await settleWrite(cache, releaseReserve(place, current, reserveId), post),
      );
      // If the answer can't be read, the version comes from a refetched plan.
      const plan = answer.data ?? (await cache.fetchQuery({ ...planQueryOf(place), staleTime: 0 }));
      current = plan.version;
      // Reported after each release, so the caller has the latest version even if a later one
      // fails.
      onStep(current);
    }
  }
}
