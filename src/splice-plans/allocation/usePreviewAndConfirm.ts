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
  /** What the choices are made from. */
  readonly query: AllocationQuery;
  readonly path: ApiPath;
  /** Begins the names of both requests. */
  readonly name: '' | 'release-';
  readonly contract: z.ZodType<Preview>;
  /** Whether that shows the change as done. */
  readonly isDone: (view: ReserveAllocation, preview: Preview) => boolean;
  /** Forgets the choices that were sent, also once the screen is gone, and tells whether those were all. */
  readonly forgetSent: () => boolean;
  readonly onDone: () => void;
}

/**
 * A change of an approved plan: the server works it out, and does it once its user agrees to exactly that. Both requests
 * carry one id, so that a confirmation whose answer got lost can be sent again.
 */
export function usePreviewAndConfirm<
  Body extends AllocationInput | ReleaseInput,
  Preview extends { readonly token: string },
>({ query, path, name, contract, isDone, forgetSent, onDone }: Options<Preview>) {
  const ask = useServerWrite('preview');
  const confirm = useServerWrite('splicePlan');
  const [requestId, setRequestId] = useState(makeId);
  /** How many confirmations are known to be done. */
  const doneCount = useRef(0);
  const [previewed, setPreviewed] = useState<{ readonly body: Body; readonly preview: Preview }>();

  function beginAnew() {
    setPreviewed(undefined);
    setRequestId(makeId());
  }

  /** Somebody was faster: what was shown no longer holds. The error stays until the next try. */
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
      // A confirmation without an answer may still turn out to be done, and these choices to rest on an older plan.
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
          // It met its user's own change, which has only now turned out to be done.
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
    /** Back to the choices. What was sent for good, whatever came of it, is never sent as something else. */
    drop() {
      // An answer that is still to come would be about other choices.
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
