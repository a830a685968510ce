import { z } from 'zod';
import type { CableConnection } from '../../../core/contracts/cables.ts';
import type { CableSide, EndpointType, PlanCableRole } from '../../../core/contracts/enumerations.ts';
import { TopologyInput, type TopologyMode } from '../../../core/contracts/technicalChanges.ts';
import { kindOfEnd } from '../../../editing/cables/kindOfEnd.ts';

/** A new end of a cable. `id` is empty until the user selects an object of the chosen type. */
export interface ChosenEnd {
  readonly type: EndpointType;
  readonly id: string;
  readonly microductId: string | null;
}

export interface TopologyValues {
  readonly mode: TopologyMode;
  readonly a: ChosenEnd;
  readonly b: ChosenEnd;
  readonly reason: string;
  readonly newRole: PlanCableRole | '';
  readonly reserveNewEnds: boolean;
  readonly swapSides: boolean;
  readonly orientationConfirmed: boolean;
  readonly replacementDesignation: string;
}

/** The first values of the form: the cable's current ends. */
export function startTopology({ ends }: Pick<CableConnection, 'ends'>, mode: TopologyMode): TopologyValues {
  const endAt = (side: CableSide): ChosenEnd => {
    const end = ends.find((candidate) => candidate.side === side);
    // If this version doesn't know the object's type yet, the user must select the end again.
    return end && end.endpoint.type in kindOfEnd
      ? { type: end.endpoint.type, id: end.endpoint.id, microductId: end.microductId }
      : { type: 'MUFFE', id: '', microductId: null };
  };
  return {
    mode,
    a: endAt('A'),
    b: endAt('B'),
    reason: '',
    newRole: '',
    reserveNewEnds: false,
    swapSides: false,
    orientationConfirmed: false,
    replacementDesignation: '',
  };
}

/** Choosing another type clears the object, and also the duct, since a duct leads to one object only. */
export function chooseType(type: EndpointType): ChosenEnd {
  return { type, id: '', microductId: null };
}

export function chooseObject({ type }: ChosenEnd, id: string | null): ChosenEnd {
  return { type, id: id ?? '', microductId: null };
}

/** Swaps the ends. Clears their ducts and the confirmation of their orientation. */
export function swapSides({ a, b }: Pick<TopologyValues, 'a' | 'b'>): Partial<TopologyValues> {
  return {
    a: chooseObject(b, b.id),
    b: chooseObject(a, a.id),
    swapSides: true,
    orientationConfirmed: false,
  };
}

/** The input that can be previewed. Only a replacement has a new designation. */
export const topologyContracts: Readonly<Record<TopologyMode, z.ZodType<TopologyInput, unknown>>> = {
  CORRECT: z.object(TopologyInput.omit({ replacementDesignation: true }).shape),
  REPLACE: TopologyInput.required({ replacementDesignation: true }),
};
