import { type ReactNode, useMemo } from 'react';
import { useCablesAt } from '../editing/cables/useCablesAt.ts';
import type { SplicePlan } from './panel/planParts.ts';
import { PlanCablesContext } from './usePlanCableNames.ts';

interface Props {
  readonly plan: SplicePlan;
  readonly children: ReactNode;
}

/** Provides the cables that all components below need to name the plan's cables consistently. */
export function PlanCableNames({ plan, children }: Props) {
  const { projectId, cables, status, technicalChangeId } = plan;
  const [type, ownerId] =
    'popId' in plan ? (['POP', plan.popId] as const) : (['MUFFE', plan.muffeId] as const);
  const atOwner = useCablesAt(projectId, { type, id: ownerId });
  // Until a technical change is applied, the cable that it replaces still exists. Names must not treat this cable
  // as a second one between the same points.
  const isForeseen = status === 'DRAFT' && !!technicalChangeId;
  const names = useMemo(() => {
    const planned = cables.map(({ cable }) => cable);
    return { ownerId, planned, atOwner: isForeseen ? planned : atOwner };
  }, [ownerId, cables, atOwner, isForeseen]);
  return <PlanCablesContext value={names}>{children}</PlanCablesContext>;
}
