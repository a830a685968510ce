import { z } from 'zod';
import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import {
  construction,
  FIBERS_PER_TUBE,
  type MuffeCableInput,
  type PopCableInput,
} from '../../core/contracts/cables.ts';
import type { EndpointType } from '../../core/contracts/enumerations.ts';
import { useCableCreation } from '../../editing/cables/useCableCreation.ts';
import type { WriteCallbacks } from '../../editing/writing/useServerWrite.ts';
import { filledFields } from './filledFields.ts';

/** An end of a cable. The id is empty until an object has been selected. */
export interface NetworkPoint {
  readonly type: EndpointType;
  readonly id: string;
}

type CableInput = z.input<typeof MuffeCableInput> | z.input<typeof PopCableInput>;

/**
 * The properties of a new cable that the forms of network planning ask for, except for its ends. Empty fields count
 * as missing.
 */
export const CableLook = filledFields(
  z
    .object({
      ...construction,
      rezizCount: construction.rezizCount.multipleOf(FIBERS_PER_TUBE),
      cableColor: construction.cableColor.default(null),
    })
    .omit({ fibersPerTube: true, origin: true }),
);
export type CableLook = z.infer<typeof CableLook>;

export const usualFibreCounts = [48, 96, 144, 288] as const;

/** Lays a cable between two points of the network. */
export function useNetworkCable(projectId: string) {
  const { lay, ...creation } = useCableCreation<CableInput>(
    projectId,
    apiPath`/projects/${projectId}/cables`,
  );
  return {
    ...creation,
    lay: ({ path, ends }: CableRoute, look: CableLook, then: WriteCallbacks) =>
      lay({ ...look, fibersPerTube: FIBERS_PER_TUBE, ...ends }, then, path),
  };
}

interface CableRoute {
  readonly path: ApiPath;
  readonly ends:
    | Pick<z.input<typeof MuffeCableInput>, 'sourceMuffeId' | 'targetType' | 'targetId' | 'origin'>
    | Pick<z.input<typeof PopCableInput>, 'kvzId' | 'muffeId'>;
}

/**
 * Returns the path and the ends for the request that lays a cable. Undefined if no cable can join the two points:
 * one end has to be a closure, unless the cable leads from a POP to a cabinet.
 */
export function routeCable(
  projectId: string,
  source: NetworkPoint,
  target: NetworkPoint,
): CableRoute | undefined {
  if (!source.id || !target.id || source.id === target.id) return undefined;
  const [pop, other] = target.type === 'POP' ? [target, source] : [source, target];
  if (pop.type === 'POP') {
    if (other.type === 'POP') return undefined;
    const path = apiPath`/projects/${projectId}/pops/${pop.id}/cables`;
    return { path, ends: other.type === 'KVZ' ? { kvzId: other.id } : { muffeId: other.id } };
  }
  const [muffe, end] = source.type === 'MUFFE' ? [source, target] : [target, source];
  if (muffe.type !== 'MUFFE' || end.type === 'POP') return undefined;
  return {
    path: apiPath`/projects/${projectId}/cables`,
    ends: { sourceMuffeId: muffe.id, targetType: end.type, targetId: end.id, origin: 'UNKNOWN' },
  };
}
