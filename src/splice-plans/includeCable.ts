import { type ApiPath, apiPath, joinPaths } from '../core/api/apiPath.ts';
import { type ServerWrite, serverWrite } from '../core/api/serverWrite.ts';
import type { Version, VersionInput } from '../core/contracts/fields.ts';
import type { PlanCableInput } from '../core/contracts/planning.ts';
import { planPathOf, planQueryOf } from './planKinds.ts';
import type { PlanCablePlace } from './planTubes.ts';
import { searchPlan } from './searchPlan.ts';

/** Takes a cable into a draft, or gives it another side there. */
export function includeCable(place: PlanCablePlace, input: PlanCableInput): ServerWrite {
  const search = searchPlan(planQueryOf(place), ({ cables }) =>
    cables.some(
      (cable) =>
        cable.connectionId === place.connectionId &&
        (input.role === undefined || ('role' in cable && cable.role === input.role)),
    ),
  );
  return serverWrite<PlanCableInput>('PUT', cablePath(place), input, search, {
    versionOf: planPathOf(place),
  });
}

/** Takes it out again, with all that was planned on it. */
export function excludeCable(place: PlanCablePlace, version: Version): ServerWrite {
  const isGone = searchPlan(planQueryOf(place), ({ cables }) =>
    cables.every(({ connectionId }) => connectionId !== place.connectionId),
  );
  return serverWrite<VersionInput>('DELETE', cablePath(place), { version }, isGone, {
    versionOf: planPathOf(place),
  });
}

function cablePath(place: PlanCablePlace): ApiPath {
  return joinPaths(planPathOf(place), apiPath`/cables/${place.connectionId}`);
}
