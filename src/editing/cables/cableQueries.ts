import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { longList, readAllQuery, readQuery } from '../../core/api/readQuery.ts';
import {
  CableAllocations,
  CableConnection,
  CableConnectionWithDrum,
  ListedCable,
} from '../../core/contracts/cables.ts';
import type { EndpointType } from '../../core/contracts/enumerations.ts';
import { cablePath } from './cablePath.ts';

/** A cable with its ends and its drum. */
export function cableQuery(cable: Pick<CableConnection, 'projectId' | 'id'>) {
  return readQuery(queryKeys.reziz('cable', cable.id), cablePath(cable), CableConnectionWithDrum);
}

/** How the approved splice plans use the tubes of a cable. */
export function cableAllocationsQuery(cable: Pick<CableConnection, 'projectId' | 'id'>) {
  return readQuery(
    queryKeys.reziz('cableAllocations', cable.projectId, cable.id),
    joinPaths(cablePath(cable), apiPath`/allocations`),
    CableAllocations,
  );
}

export function cableListQuery(projectId: string) {
  const path = apiPath`/projects/${projectId}/cables`;
  return { ...readAllQuery(queryKeys.reziz('cable-directory', projectId), path, ListedCable), ...longList };
}

/** All cables that end at an object. */
export function cablesAtQuery(projectId: string, type: EndpointType, id: string) {
  const path =
    type === 'POP'
      ? apiPath`/projects/${projectId}/pops/${id}/cables`
      : withQuery(apiPath`/projects/${projectId}/cables`, type === 'KVZ' ? { kvzId: id } : { muffeId: id });
  return readAllQuery(queryKeys.reziz('cable-directory', projectId, id), path, CableConnection);
}
