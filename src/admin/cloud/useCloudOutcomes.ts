import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import type { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { refreshQueryFamilies } from '../../core/api/refreshQueries.ts';
import { refreshTable } from '../../core/api/refreshTable.ts';
import { type EmptyInput, serverWrite } from '../../core/api/serverWrite.ts';
import { useErrorText } from '../../core/ui/useErrorText.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';

export interface CloudOutcome {
  readonly text: string;
  readonly hasFailed: boolean;
  /** Tells two apart that read alike. */
  readonly number: number;
}

export type CloudOutcomes = ReturnType<typeof useCloudOutcomes>;

/** How the last of the page's actions ended. They run side by side; the last to arrive is told. */
export function useCloudOutcomes() {
  const cache = useQueryClient();
  const errorText = useErrorText();
  const [last, setLast] = useState<CloudOutcome>();

  function tell(text: string, hasFailed = false) {
    setLast((former) => ({ text, hasFailed, number: (former?.number ?? 0) + 1 }));
  }
  return {
    last,
    tell,
    tellFailure(error: unknown) {
      // The command may have run all the same. Whoever sees that doesn't start it again.
      if (error instanceof ApiError && error.status === 0) {
        void refreshQueryFamilies(cache, refreshTable.cloud);
      }
      tell(errorText(error), true);
    },
    clear: () => setLast(undefined),
  };
}

/** A command to the server, which works with the stored settings. */
export function useCloudCommand<Contract extends z.ZodType>(
  outcomes: CloudOutcomes,
  contract: Contract,
  tellAnswer: (answer: z.output<Contract>) => void,
) {
  const { isPending, mutate } = useServerWrite('cloud');
  return {
    isPending,
    run: (path: ApiPath) =>
      mutate(serverWrite<EmptyInput>('POST', path, {}), {
        onSuccess: (answer) => tellAnswer(contract.parse(answer)),
        onError: outcomes.tellFailure,
      }),
  };
}

export function withDetail(text: string, detail: string | null | undefined): string {
  return detail ? `${text}: ${detail}` : text;
}
