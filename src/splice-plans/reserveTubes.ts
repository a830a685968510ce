import { apiPath, joinPaths } from '../core/api/apiPath.ts';
import { searchAnswer } from '../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../core/api/serverWrite.ts';
import type { CableTube } from '../core/contracts/cables.ts';
import type { Version, VersionInput } from '../core/contracts/fields.ts';
import type { ReserveInput } from '../core/contracts/splicePlans.ts';
import { planPathOf, planQueryOf } from './planKinds.ts';
import { allPlanTubesQuery, type PlanCablePlace } from './planTubes.ts';
import { searchPlanPart } from './searchPlan.ts';

/** Reserves tubes of a cable in a draft. */
export function reserveTubes(
  place: PlanCablePlace,
  version: Version,
  tubeIds: readonly string[],
): ServerWrite {
  const search = searchTubes(place, version, (tubes) => {
    const reservedIds = tubes.filter(({ allocation }) => allocation === 'RESERVE').map(({ id }) => id);
    return tubeIds.every((id) => reservedIds.includes(id));
  });
  const input = { version, tubeIds: [...tubeIds], note: null };
  return serverWrite<ReserveInput>('POST', reservesPath(place), input, search, {
    versionOf: planPathOf(place),
  });
}

/** Releases a tube from the reserve. `reservationId` is the tube's `reserveId`, not its `id`. */
export function releaseReserve(place: PlanCablePlace, version: Version, reservationId: string): ServerWrite {
  const path = joinPaths(reservesPath(place), apiPath`/${reservationId}`);
  const isGone = searchTubes(place, version, (tubes) =>
    tubes.every(({ reserveId }) => reserveId !== reservationId),
  );
  return serverWrite<VersionInput>('DELETE', path, { version }, isGone, { versionOf: planPathOf(place) });
}

function searchTubes(
  place: PlanCablePlace,
  version: Version,
  isWritten: (tubes: readonly CableTube[]) => boolean,
) {
  return searchPlanPart(planQueryOf(place), searchAnswer(allPlanTubesQuery(place, version), isWritten));
}

function reservesPath(place: PlanCablePlace) {
  return joinPaths(planPathOf(place), apiPath`/reserves`);
}
