import { type ApiPath, apiPath, joinPaths } from '../core/api/apiPath.ts';
import { type ServerWrite, serverWrite } from '../core/api/serverWrite.ts';
import type { Version, VersionInput } from '../core/contracts/fields.ts';
import type { PlanCableInput } from '../core/contracts/planning.ts';
import { planPathOf, planQueryOf } from './planKinds.ts';
import type { PlanCablePlace } from './planTubes.ts';
import { searchPlan } from './searchPlan.ts';

/** Includes a cable in a draft, or changes its role there. */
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

/** Removes a cable from a draft, with everything that was planned for it. */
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
