import { useState } from 'react';
import type { z } from 'zod';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { type EmptyInput, type Outcome, serverWrite } from '../../core/api/serverWrite.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { useErrorText } from '../../core/ui/useErrorText.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';

export interface CloudOutcome {
  readonly text: string;
  readonly hasFailed: boolean;
  /** Distinguishes two outcomes with the same text. */
  readonly number: number;
}

export type CloudOutcomes = ReturnType<typeof useCloudOutcomes>;

/** The outcome of the page's actions. Several can run at the same time; the last one to finish is shown. */
export function useCloudOutcomes() {
  const errorText = useErrorText('cloudStorage.errors');
  const [last, setLast] = useState<CloudOutcome>();

  function tell(text: string, hasFailed = false) {
    setLast((former) => ({ text, hasFailed, number: (former?.number ?? 0) + 1 }));
  }
  return {
    last,
    tell,
    tellFailure: (error: unknown) => tell(errorText(error), true),
    clear: () => setLast(undefined),
  };
}

/** Sends commands that use the stored settings, and reports their outcome. */
export function useCloudCommand<Contract extends z.ZodType>(
  outcomes: CloudOutcomes,
  contract: Contract,
  tellAnswer: (answer: z.output<Contract>) => void,
) {
  const { isPending, mutate } = useServerWrite('cloud');
  return {
    isPending,
    run(path: ApiPath, outcome: Outcome, options: { readonly changesNothing?: boolean } = {}) {
      const timeoutMs = LONG_REQUEST_TIMEOUT_MS;
      mutate(serverWrite<EmptyInput>('POST', path, {}, outcome, { timeoutMs, ...options }), {
        onSuccess: (answer) => tellAnswer(readAnswer(contract, answer)),
        onError: outcomes.tellFailure,
        onExplained: outcomes.tellFailure,
      });
    },
  };
}

export function withDetail(text: string, detail: string | null | undefined): string {
  return detail ? `${text}: ${detail}` : text;
}
