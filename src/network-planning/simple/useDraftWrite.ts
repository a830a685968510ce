import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import type { ServerWriting, WriteCallbacks } from '../../editing/writing/useServerWrite.ts';
import { ensurePlanCable } from '../../splice-plans/ensurePlanCable.ts';
import type { SplicePlan } from '../../splice-plans/panel/planParts.ts';
import { describeDraft, type WantedCable } from './draftCables.ts';

/** Sends writes to a draft, after adding those of the given cables that the draft lacks. */
export function useDraftWrite(plan: SplicePlan, cables: readonly WantedCable[]): ServerWriting {
  const write = useFibreWrite();

  async function includeCables(): Promise<number> {
    let { version } = plan;
    for (const cable of cables) {
      version = await ensurePlanCable({ ...describeDraft(plan), ...cable, version }, write.mutateAsync);
    }
    return version;
  }

  function mutate(request: ServerWrite, callbacks: WriteCallbacks = {}) {
    includeCables().then(
      (version) => write.mutate({ ...request, body: { ...request.body, version } }, callbacks),
      (error: unknown) => {
        callbacks.onError?.(error);
        callbacks.onSettled?.();
      },
    );
  }

  return { ...write, mutate };
}
