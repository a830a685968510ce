import type { z } from 'zod';
import { apiPath, joinPaths, withQuery } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readCompleteQuery, readQuery } from '../core/api/readQuery.ts';
import { CableTube } from '../core/contracts/cables.ts';
import { pageOf, type Version } from '../core/contracts/fields.ts';
import { nameTube, type SpliceSide } from '../core/display/nameTube.ts';
import type { DraftPlan } from './draft/DraftPlan.ts';
import { type PlanKind, planKinds } from './planKinds.ts';

/** Identifies a cable in a plan. */
export interface PlanCablePlace {
  readonly kind: PlanKind;
  readonly projectId: string;
  readonly planId: string;
  readonly connectionId: string;
}

const TubePage = pageOf(CableTube);

/** Fetches one page of a cable's tubes, with how the plan uses each of them. */
export function planTubesQuery(place: PlanCablePlace, page: number) {
  const { kind, planId, connectionId } = place;
  return readQuery(
    queryKeys.reziz(planKinds[kind].topics.reserveTubes, planId, connectionId, page),
    withQuery(tubesPath(place), { connectionId, page }),
    TubePage,
  );
}

/**
 * Fetches all tubes of a cable for this version of the plan. Fails if the list is incomplete, since a range must
 * never be reserved based on a part of it.
 */
export function allPlanTubesQuery(place: PlanCablePlace, planVersion: Version) {
  const { planId, connectionId } = place;
  return readCompleteQuery(
    queryKeys.reziz('manual-reserve-range', planId, connectionId, planVersion),
    withQuery(tubesPath(place), { connectionId }),
    CableTube,
  );
}

/** Fetches one page of the tubes that can still be spliced. */
export function freeTubesQuery(place: PlanCablePlace, page: number) {
  const { kind, planId, connectionId } = place;
  return {
    ...readQuery(
      queryKeys.reziz(planKinds[kind].topics.freeTubes, planId, connectionId, page),
      withQuery(tubesPath(place), { connectionId, state: kind === 'Muffe' ? 'UNASSIGNED' : undefined, page }),
      TubePage,
    ),
    // For POPs, the server also returns tubes that are already in use.
    select: (tubes: z.infer<typeof TubePage>) => ({ ...tubes, items: tubes.items.filter(isFree) }),
  };
}

export function isFree({ allocation = 'UNASSIGNED' }: Pick<CableTube, 'allocation'>): boolean {
  return allocation === 'UNASSIGNED';
}

/** Names a tube, depending on the cable that it belongs to in the plan. */
export function namePlanTube(
  cables: DraftPlan['cables'],
  { connectionId, number }: Pick<CableTube, 'connectionId' | 'number'>,
  side?: SpliceSide,
): string {
  const place = cables.find((cable) => cable.connectionId === connectionId);
  return nameTube(number, place?.cable, side);
}

function tubesPath({ kind, projectId, planId }: PlanCablePlace) {
  return joinPaths(planKinds[kind].planPath(projectId, planId), apiPath`/tubes`);
}
