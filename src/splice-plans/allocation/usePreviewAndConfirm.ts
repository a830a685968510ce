import { useRef, useState } from 'react';
import type { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type {
  AllocationConfirmInput,
  AllocationInput,
  ReleaseConfirmInput,
  ReleaseInput,
  ReserveAllocation,
} from '../../core/contracts/planning.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { canRepeat } from '../../editing/writing/canRepeat.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import type { AllocationQuery } from './allocation.ts';

interface Options<Preview> {
  /** The query for the reserves and splices that the user chooses from. */
  readonly query: AllocationQuery;
  readonly path: ApiPath;
  /** Prefix of the last path segment of both requests. */
  readonly name: '' | 'release-';
  readonly contract: z.ZodType<Preview>;
  /** Whether `view` already contains the change from the preview. */
  readonly isDone: (view: ReserveAllocation, preview: Preview) => boolean;
  /**
   * Clears the choices that were sent, even if the screen has been closed. Returns false if the user has changed
   * them since.
   */
  readonly forgetSent: () => boolean;
  readonly onDone: () => void;
}

/**
 * Changes an approved plan in two steps: the server calculates a preview, and applies exactly this preview once the
 * user has confirmed it. Both requests carry the same id, so that a confirmation can be sent again after a lost
 * answer.
 */
export function usePreviewAndConfirm<
  Body extends AllocationInput | ReleaseInput,
  Preview extends { readonly token: string },
>({ query, path, name, contract, isDone, forgetSent, onDone }: Options<Preview>) {
  const ask = useServerWrite('preview');
  const confirm = useServerWrite('splicePlan');
  const [requestId, setRequestId] = useState(makeId);
  /** The number of confirmations that are known to be stored. */
  const doneCount = useRef(0);
  const [previewed, setPreviewed] = useState<{ readonly body: Body; readonly preview: Preview }>();

  function beginAnew() {
    setPreviewed(undefined);
    setRequestId(makeId());
  }

  /** After a conflict, the preview is outdated. The error stays visible until the next attempt. */
  function endIfRefused(error: unknown) {
    if (isConflict(error)) beginAnew();
  }

  return {
    preview: previewed?.preview,
    isBusy: ask.isPending || confirm.isPending,
    error: ask.error ?? confirm.error,
    requestId,
    isDone: confirm.isSuccess,
    ask(body: Body) {
      // Keeps a confirmation whose outcome is unknown: it may have been stored, and the new choices would then be
      // based on an outdated plan.
      if (!canRepeat(confirm.error)) confirm.reset();
      const doneBefore = doneCount.current;
      const previewPath = joinPaths(path, apiPath`/${`${name}preview`}`);
      ask.mutate(serverWrite<AllocationInput | ReleaseInput>('POST', previewPath, body, 'repeatable'), {
        onSuccess(answer) {
          confirm.reset();
          setPreviewed({ body, preview: readAnswer(contract, answer) });
        },
        onError(error) {
          endIfRefused(error);
          // The conflict came from the user's own confirmation, which has turned out to be stored in the meantime.
          if (isConflict(error) && doneCount.current > doneBefore) ask.reset();
        },
      });
    },
    confirm() {
      if (!previewed) return;
      const { preview } = previewed;
      const body = { ...previewed.body, token: preview.token };
      const confirmPath = joinPaths(path, apiPath`/${`${name}confirm`}`);
      const search = searchAnswer(query, (view) => (isDone(view, preview) ? view : undefined));
      type ConfirmInput = AllocationConfirmInput | ReleaseConfirmInput;
      confirm.mutate(serverWrite<ConfirmInput>('POST', confirmPath, body, search), {
        onStored() {
          doneCount.current += 1;
          ask.reset();
          if (forgetSent()) beginAnew();
        },
        onSuccess: (_answer, isLate) => !isLate && onDone(),
        onError: endIfRefused,
      });
    },
    /**
     * Returns from the preview to the choices. Once a confirmation has been sent, its request id is never reused
     * for other choices.
     */
    drop() {
      // Gives up on a preview whose answer was lost, since it would belong to other choices.
      if (canRepeat(ask.error)) ask.reset();
      if (confirm.status === 'idle') setPreviewed(undefined);
      else beginAnew();
    },
    beginAnew,
  };
}

function isConflict(error: unknown): boolean {
  return error instanceof ApiError && error.status === 409;
}

function makeId(): string {
  return crypto.randomUUID();
}
