/*
 * Turns chosen tubes into splices on EVS positions in a POP's draft. The checks come first, then
 * `placeTubes` picks a position for each tube, `createPlaces` turns the picks into places in the
 * project and `addSplices` puts them into the draft. The picks also serve as the preview.
 */
import type { AutoAssignInput, AutoAssignPreview } from '../../src/core/contracts/networkPlanning.ts';
import type { Change } from '../Change.ts';
import { networkFor } from '../plans/networkFor.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import { isKeptByCabinet } from '../records/findFeed.ts';
import type { TubeRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import { addSplices } from './addSplices.ts';
import { createPlaces } from './createPlaces.ts';
import { HIGHEST_EVS_NUMBER, placeTubes } from './placeTubes.ts';
import type { PreviewedWrite } from './previewOnCopy.ts';

/** Splices tubes of a POP's draft onto EVS positions: those chosen by hand, otherwise the first free ones. */
export function autoAssign(
  planId: string,
  change: Change,
  { version, choices }: AutoAssignInput,
): PreviewedWrite<Omit<AutoAssignPreview, 'token'>, PlanRecord> {
  return (project) => {
    const plan = found(project.plans.get(planId));
    if (plan.ownerKind !== 'Pop') throw new Refusal(404, 'NOT_FOUND');
    nextVersion(plan.version, version);
    const tubes = choices.map(({ sourceTubeId }) => found(project.tubes.get(sourceTubeId)));
    const { cables } = networkFor(project, plan);
    const isKept = (tube: TubeRecord) => isKeptByCabinet({ cable: found(cables.get(tube.cableId)) }, tube);
    // Checked for all tubes before any place is created, so one kept tube refuses the whole
    // request.
    if (tubes.some(isKept)) throw new Refusal(409, 'KVZ_GROUP_RESERVED');
    // A choice without an EVS number gets no entry here, which leaves its position to the
    // automatic search.
    const byHand = new Map(
      choices.flatMap((choice) => ('evsNumber' in choice ? [[choice.sourceTubeId, choice]] : [])),
    );
    const items = placeTubes(project, plan.ownerId, tubes, byHand, countUp());
    const places = createPlaces(project, change, plan.ownerId, items);
    addSplices(project, plan, change, { version, deriveDependencies: true, places });
    return { preview: { items }, result: plan };
  };
}

/**
 * Yields 1 up to and including the highest number, then ends. A generator can be run through only
 * once, so each write needs a new one.
 */
function* countUp(): Generator<number> {
  for (let number = 1; number <= HIGHEST_EVS_NUMBER; number += 1) yield number;
}
