import { type ReactNode, useMemo } from 'react';
import { useCablesAt } from '../editing/cables/useCablesAt.ts';
import type { SplicePlan } from './panel/planParts.ts';
import { PlanCablesContext } from './usePlanCableNames.ts';

interface Props {
  readonly plan: SplicePlan;
  readonly children: ReactNode;
}

/** Lets everything about a plan call its cables alike. */
export function PlanCableNames({ plan, children }: Props) {
  const { projectId, cables, status, technicalChangeId } = plan;
  const [type, ownerId] =
    'popId' in plan ? (['POP', plan.popId] as const) : (['MUFFE', plan.muffeId] as const);
  const atOwner = useCablesAt(projectId, { type, id: ownerId });
  // The cable that a technical change replaces lies there until it is applied: it is no twin of the new one.
  const isForeseen = status === 'DRAFT' && !!technicalChangeId;
  const names = useMemo(() => {
    const planned = cables.map(({ cable }) => cable);
    return { ownerId, planned, atOwner: isForeseen ? planned : atOwner };
  }, [ownerId, cables, atOwner, isForeseen]);
  return <PlanCablesContext value={names}>{children}</PlanCablesContext>;
}
