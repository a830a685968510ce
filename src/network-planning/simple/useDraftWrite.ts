import { sendWrite } from '../../core/api/serverWrite.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { ensurePlanCable } from '../../splice-plans/ensurePlanCable.ts';
import type { SplicePlan } from '../../splice-plans/panel/planParts.ts';
import { describeDraft, type WantedCable } from './draftCables.ts';

/** Writes on a draft, which takes in the cables first that it lacks for that. */
export function useDraftWrite(plan: SplicePlan, cables: readonly WantedCable[]) {
  return useRezizMutation(async (write) => {
    let { version } = plan;
    for (const cable of cables)
      version = await ensurePlanCable({ ...describeDraft(plan), ...cable, version });
    return sendWrite({ ...write, body: { ...write.body, version } });
  });
}
