/*
 * Builds two writes for the feed between a Muffe and a KVz: one turns reserves into splices, the
 * other takes a splice out. Both return a function that takes the project, so the same write can
 * run on whichever project record it is given. Each run opens the feed, checks the request against
 * it and only then has `replacePlan` make a revision, which the callback edits.
 */
import type {
  AllocationInput,
  AllocationPreview,
  ReleaseInput,
  ReleasePreview,
} from '../../src/core/contracts/planning.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import {
  type CabinetFeed,
  type FeedIds,
  findFeed,
  isKeptByCabinet,
  listFeedingSplices,
  listOpenTubes,
  listReserves,
} from '../records/findFeed.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describeFeed } from '../views/allocationView.ts';
import { createSplice } from './createSplice.ts';
import { logActivity } from './logActivity.ts';
import type { PreviewedWrite } from './previewOnCopy.ts';
import { replacePlan } from './replacePlan.ts';

type Pairs = AllocationInput['pairs'];

/** Splices reserves of a Muffe onto tubes to a KVz, in a new revision of the plan in force. */
export function allocateReserves(
  muffeId: string,
  change: Change,
  { pairs, reason, ...input }: AllocationInput,
): PreviewedWrite<Omit<AllocationPreview, 'token'>, object> {
  return (project) => {
    const feed = openFeed(project, { muffeId, ...input });
    checkPairs(project, feed, pairs);
    // Holds both ends of each pair, so neither stays listed as a reserve once it is spliced. With
    // reserves t1, t2 and t3, splicing t1 onto k1 leaves t2 and t3.
    const taken = new Set(pairs.flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId]));
    const revision = replacePlan(project, change, feed.plan, (copy) => {
      // The plan may already list this cable from an earlier allocation, and a second entry would
      // duplicate it.
      if (!copy.cables.some(({ cableId }) => cableId === feed.cable.id)) {
        copy.cables.push({ cableId: feed.cable.id, role: 'OUTGOING' });
      }
      copy.reserves = copy.reserves.filter(({ tubeId }) => !taken.has(tubeId));
      copy.assignments.push(...pairs.map((pair) => createSplice(change, pair)));
    });
    const changes = { reason, revision: revision.revision, count: pairs.length };
    logActivity(project, change, 'SPLICE_ASSIGNMENTS_CREATED', 'Muffe', muffeId, changes);
    const preview = {
      planRevision: revision.revision,
      proposed: pairs.map((pair) => describeFeed(project, feed, pair)),
      remainingReserves: listReserves(project, revision).length,
    };
    return { preview, result: {} };
  };
}

/** Removes a splice on which no work has begun. Both of its tubes become reserves again. */
export function releaseSplice(
  muffeId: string,
  change: Change,
  { assignmentId, reason, ...input }: ReleaseInput,
): PreviewedWrite<Omit<ReleasePreview, 'token'>, object> {
  return (project) => {
    const feed = openFeed(project, { muffeId, ...input });
    const splice = found(listFeedingSplices(project, feed).find(({ id }) => id === assignmentId));
    const { startedAt, completed } = splice.progress;
    // Only splices without progress are offered, so work on this one has begun in the meantime.
    if (startedAt !== null || completed) throw new Refusal(409, 'STALE_WRITE');
    const { revision } = replacePlan(project, change, feed.plan, (copy) => {
      // Matches by source tube instead of id, so it doesn't depend on the copy keeping the splice
      // ids of the former plan.
      copy.assignments = copy.assignments.filter(({ sourceTubeId }) => sourceTubeId !== splice.sourceTubeId);
    });
    logActivity(project, change, 'SPLICE_ASSIGNMENT_REMOVED', 'Muffe', muffeId, { reason, revision });
    return { preview: describeFeed(project, feed, splice), result: {} };
  };
}

interface Step extends FeedIds {
  readonly projectVersion: number;
  readonly planVersion: number;
}

/**
 * Compares the versions of both the project and the plan with those the user saw. The results of
 * `nextVersion` are dropped because nothing is written here.
 */
function openFeed(project: ProjectRecord, { projectVersion, planVersion, ...ids }: Step): CabinetFeed {
  const feed = findFeed(project, ids);
  nextVersion(project.version, projectVersion);
  nextVersion(feed.plan.version, planVersion);
  return feed;
}

/**
 * Checks each pair on its own first, then the list as a whole. The source must be a reserve of the
 * plan and the target an open tube of the feed that the cabinet doesn't keep.
 */
function checkPairs(project: ProjectRecord, feed: CabinetFeed, pairs: Pairs): void {
  const sources = new Map(listReserves(project, feed.plan).map((tube) => [tube.id, tube]));
  const targets = new Map(listOpenTubes(project, feed).map((tube) => [tube.id, tube]));
  for (const { sourceTubeId, targetTubeId } of pairs) {
    const target = targets.get(targetTubeId);
    if (!sources.has(sourceTubeId) || target === undefined) {
      throw new Refusal(409, 'RESERVE_NOT_AVAILABLE_AT_MUFFE');
    }
    if (isKeptByCabinet(feed, target)) throw new Refusal(409, 'KVZ_GROUP_RESERVED');
  }
  // The loop can't notice repeats, as each pair is valid alone. For s1 to k1 and s1 to k2, the
  // sources have length 2 but a set of size 1, so the request is refused.
  const isTwice = [
    pairs.map(({ sourceTubeId }) => sourceTubeId),
    pairs.map(({ targetTubeId }) => targetTubeId),
  ].some((tubeIds) => new Set(tubeIds).size < tubeIds.length);
  if (isTwice) throw new Refusal(409, 'DUPLICATE_TUBE_ALLOCATION');
}
