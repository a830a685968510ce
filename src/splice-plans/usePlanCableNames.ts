import { createContext, useContext } from 'react';
import type { CableConnection } from '../core/contracts/cables.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { nameCable, nameCableBesideEnds } from '../core/display/nameCable.ts';
import { nameMentionedCableBesideEnds } from '../core/display/nameMentionedCable.ts';

export interface PlanCables {
  /** The closure or POP, from which one sees them. */
  readonly ownerId: string;
  /** Those of the plan. */
  readonly planned: readonly CableConnection[];
  /** All at the owner: a twin is told apart also where the plan leaves the other one out. */
  readonly atOwner: readonly CableConnection[];
}

export const PlanCablesContext = createContext<PlanCables>({ ownerId: '', planned: [], atOwner: [] });

/** What the cables of a plan are called, by their ids. */
export function usePlanCableNames() {
  const { ownerId, planned, atOwner } = useContext(PlanCablesContext);
  const find = (cableId: string) =>
    planned.find(({ id }) => id === cableId) ?? atOwner.find(({ id }) => id === cableId);

  function nameFarEnd(cableId: string): string {
    const farEnd = find(cableId)?.ends.find(({ endpoint }) => endpoint.id !== ownerId);
    return cleanLabel(farEnd?.endpoint.label, '');
  }
  /** `label` is what the server calls it. */
  function name(cableId: string, label: string | null | undefined): string {
    const cable = find(cableId);
    return cable ? nameCable(cable, atOwner) : nameMentionedCableBesideEnds({ id: cableId, label }, atOwner);
  }
  return {
    name,
    nameFarEnd,
    nameWithFarEnd: (cableId: string, label: string | null | undefined) =>
      [name(cableId, label), nameFarEnd(cableId)].filter(Boolean).join(' · '),
    nameBesideEnds: (cable: CableConnection) => nameCableBesideEnds(cable, atOwner),
  };
}
