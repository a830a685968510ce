import { useState } from 'react';
import { useHeldWhileDirty } from '../editing/forms/useHeldWhileDirty.ts';
import type { SplicePlan } from './panel/planParts.ts';

/**
 * Returns whether to show the plan as a draft, and a function to call when the user has approved it. If a colleague
 * approves the draft first, it stays a draft on the screen while it contains unsaved input.
 */
export function useShownAsDraft(plan: SplicePlan | undefined): readonly [boolean, () => void] {
  const [approvedId, setApprovedId] = useState<string>();
  const held = useHeldWhileDirty(plan?.status, plan?.id ?? '');
  const status = plan?.id === approvedId ? plan?.status : held;
  return [status === 'DRAFT', () => setApprovedId(plan?.id)];
}
