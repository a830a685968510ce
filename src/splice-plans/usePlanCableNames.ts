import { createContext, useContext } from 'react';
import type { CableConnection } from '../core/contracts/cables.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { nameCable, nameCableBesideEnds } from '../core/display/nameCable.ts';
import { nameMentionedCableBesideEnds } from '../core/display/nameMentionedCable.ts';

export interface PlanCables {
  /** The closure or POP of the plan. The far end of a cable is the end that isn't there. */
  readonly ownerId: string;
  /** The cables of the plan. */
  readonly planned: readonly CableConnection[];
  /**
   * All cables at the closure or POP, so that names tell parallel cables apart even if the plan contains only one
   * of them.
   */
  readonly atOwner: readonly CableConnection[];
}

export const PlanCablesContext = createContext<PlanCables>({ ownerId: '', planned: [], atOwner: [] });

/** Returns functions that name the plan's cables. */
export function usePlanCableNames() {
  const { ownerId, planned, atOwner } = useContext(PlanCablesContext);
  const find = (cableId: string) =>
    planned.find(({ id }) => id === cableId) ?? atOwner.find(({ id }) => id === cableId);

  function nameFarEnd(cableId: string): string {
    const farEnd = find(cableId)?.ends.find(({ endpoint }) => endpoint.id !== ownerId);
    return cleanLabel(farEnd?.endpoint.label, '');
  }
  /** `label` is the cable's name in the server's data. */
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
