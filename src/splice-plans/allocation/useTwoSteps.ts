import { useRef, useState } from 'react';
import type { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { ReserveAllocation } from '../../core/contracts/planning.ts';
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
  /** Also once the screen is gone. */
  readonly onStored: () => void;
  readonly onDone: () => void;
}

/**
 * A change of an approved plan: the server works it out, and does it once its user agrees to exactly that. Both requests
 * carry one id, so that a confirmation whose answer got lost can be sent again.
 */
export function useTwoSteps<
  Body extends Record<string, unknown>,
  Preview extends { readonly token: string },
>({ query, path, name, contract, isDone, onStored, onDone }: Options<Preview>) {
  const ask = useServerWrite('preview');
  const confirm = useServerWrite('splicePlan');
  const [requestId, setRequestId] = useState(makeId);
  const [previewed, setPreviewed] = useState<{ readonly body: Body; readonly preview: Preview }>();
  const latest = useRef(previewed);
  latest.current = previewed;

  function beginAnew() {
    setPreviewed(undefined);
    setRequestId(makeId());
  }

  /** Somebody was faster: what was shown no longer holds. The error stays until the next try. */
  function endIfRefused(error: unknown) {
    if (error instanceof ApiError && error.status === 409) beginAnew();
  }

  return {
    preview: previewed?.preview,
    isBusy: ask.isPending || confirm.isPending,
    error: ask.error ?? confirm.error,
    requestId,
    ask(body: Body) {
      confirm.reset();
      const previewPath = joinPaths(path, apiPath`/${`${name}preview`}`);
      ask.mutate(serverWrite<Body>('POST', previewPath, body, 'repeatable'), {
        onSuccess: (answer) => setPreviewed({ body, preview: contract.parse(answer) }),
        onError: endIfRefused,
      });
    },
    confirm() {
      if (!previewed) return;
      const { preview } = previewed;
      const body = { ...previewed.body, token: preview.token };
      const confirmPath = joinPaths(path, apiPath`/${`${name}confirm`}`);
      const search = searchAnswer(query, (view) => (isDone(view, preview) ? view : undefined));
      // That it was done may turn out only when its user has gone on to choose.
      const ifStillShown = (step: () => void) => () => latest.current === previewed && step();
      confirm.mutate(serverWrite<typeof body>('POST', confirmPath, body, search), {
        onStored: ifStillShown(onStored),
        onSuccess: ifStillShown(onDone),
        onError: endIfRefused,
      });
    },
    /** Back to the choices. What was sent for good, whatever came of it, is never sent as something else. */
    drop() {
      if (confirm.status === 'idle') setPreviewed(undefined);
      else beginAnew();
    },
    beginAnew,
  };
}

function makeId(): string {
  return crypto.randomUUID();
}
