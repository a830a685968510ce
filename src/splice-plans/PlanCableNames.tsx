import { type ReactNode, useMemo } from 'react';
import { useCablesAt } from '../editing/useCablesAt.ts';
import type { SplicePlan } from './panel/planParts.ts';
import { PlanCablesContext } from './usePlanCableNames.ts';

interface Props {
  readonly plan: SplicePlan;
  readonly children: ReactNode;
}

/** Lets everything about a plan call its cables alike. */
export function PlanCableNames({ plan, children }: Props) {
  const { projectId, cables } = plan;
  const [type, ownerId] =
    'popId' in plan ? (['POP', plan.popId] as const) : (['MUFFE', plan.muffeId] as const);
  const atOwner = useCablesAt(projectId, { type, id: ownerId });
  const names = useMemo(
    () => ({ ownerId, planned: cables.map(({ cable }) => cable), atOwner }),
    [ownerId, cables, atOwner],
  );
  return <PlanCablesContext value={names}>{children}</PlanCablesContext>;
}
