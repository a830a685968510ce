import { useQuery } from '@tanstack/react-query';
import { useId, useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange, searchIn } from '../../core/api/findWritten.ts';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { type EmptyInput, type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import {
  type CloudDrive,
  DRIVE_PATHS,
  type DriveConsent,
  DriveConsentRequest,
  type PhotoStorageChoice,
  type PhotoStorageProvider,
  type PhotoStorageState,
  StorageTestResult,
} from '../../core/contracts/photoStorage.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { photoStorageQuery } from './photoStorageQuery.ts';
import { type Failures, useFailures } from './useFailures.ts';

export type PhotoStorage = ReturnType<typeof usePhotoStorage>;

/**
 * The outcome of the last attempt to connect a drive. `reason` is the error that the drive's consent page returned.
 */
export type ConnectionOutcome =
  { readonly type: 'connected' } | { readonly type: 'refused'; readonly reason: string };

export interface OpenConsent extends DriveConsentRequest {
  readonly drive: CloudDrive;
}

export interface GivenConsent {
  readonly drive: CloudDrive;
  readonly code: string;
  readonly state: string;
}

/** Where the company's photos are stored, and all actions with which administrators can change that. */
export function usePhotoStorage() {
  const { localOnly } = useOfflineData();
  const failures = useFailures();
  const [openConsent, setOpenConsent] = useState<OpenConsent>();
  const [outcome, setOutcome] = useState<ConnectionOutcome>();
  const [testResult, setTestResult] = useState<StorageTestResult>();
  const storage = useQuery({
    ...photoStorageQuery(),
    enabled: !localOnly,
    retry: false,
    refetchInterval: repeatAfterFailure,
  });

  const test = useStorageAction<void>(
    failures,
    () =>
      serverWrite<EmptyInput>('POST', apiPath`/storage/photo/test`, {}, 'repeatable', {
        timeoutMs: LONG_REQUEST_TIMEOUT_MS,
        changesNothing: true,
      }),
    (answer) => {
      setTestResult(readAnswer(StorageTestResult, answer));
      // Hides the outcome of an earlier connection, which the test may contradict.
      setOutcome(undefined);
    },
  );
  const startConsent = useStorageAction<CloudDrive>(
    failures,
    (drive) => {
      const path = apiPath`/storage/photo/${DRIVE_PATHS[drive]}/connect/start`;
      return serverWrite<EmptyInput>('POST', path, {}, 'repeatable', { changesNothing: true });
    },
    (answer, drive) => {
      setOpenConsent({ drive, ...readAnswer(DriveConsentRequest, answer) });
      setOutcome(undefined);
      setTestResult(undefined);
    },
  );
  const completeConsent = useStorageAction<GivenConsent>(
    failures,
    ({ drive, code, state }) => {
      const path = apiPath`/storage/photo/${DRIVE_PATHS[drive]}/connect/complete`;
      return serverWrite<DriveConsent>('POST', path, { code: code.trim(), state }, searchConnection);
    },
    () => {
      setOpenConsent(undefined);
      setOutcome({ type: 'connected' });
    },
  );
  const choose = useStorageAction<PhotoStorageProvider>(
    failures,
    (provider) => {
      const path = apiPath`/storage/photo/provider`;
      return serverWrite<PhotoStorageChoice>('PATCH', path, { provider }, searchChange(photoStorageQuery()));
    },
    () => setTestResult(undefined),
  );
  const disconnect = useStorageAction<CloudDrive>(
    failures,
    (drive) => {
      const path = apiPath`/storage/photo/${DRIVE_PATHS[drive]}/disconnect`;
      return serverWrite<EmptyInput>('POST', path, {}, 'repeatable');
    },
    () => {
      setOpenConsent(undefined);
      setOutcome(undefined);
      setTestResult(undefined);
    },
  );

  return {
    reading: storage,
    state: storage.data,
    /** The error of the last action that failed. */
    error: latestError(failures.standing),
    openConsent,
    outcome,
    setOutcome,
    testResult,
    test,
    startConsent,
    completeConsent,
    choose,
    disconnect,
  };
}

/**
 * A consent code can only be used once, so the write can't be repeated. If a drive was already connected, only a
 * different account shows that the new connection was stored.
 */
const searchConnection = searchIn(photoStorageQuery(), (now, before) => {
  const isNew = !isConnected(before) || now.accountEmail !== before.accountEmail;
  return isConnected(now) && isNew ? now : undefined;
});

function isConnected({ status }: PhotoStorageState): boolean {
  return status === 'CONNECTED';
}

export interface StorageAction<Input> {
  readonly isPending: boolean;
  readonly mutate: (input: Input) => void;
}

function useStorageAction<Input>(
  failures: Failures,
  describe: (input: Input) => ServerWrite,
  onDone: (answer: unknown, input: Input) => void,
): StorageAction<Input> {
  const action = useId();
  const { isPending, mutate } = useServerWrite('photoStorage');
  return {
    isPending,
    mutate(input) {
      failures.forget(action);
      mutate(describe(input), {
        onSuccess(answer) {
          // A success may arrive late, after a failure has been reported.
          failures.forget(action);
          onDone(answer, input);
        },
        onError: (error) => failures.report(action, error),
        onExplained: (error) => failures.report(action, error),
      });
    },
  };
}

function latestError(failures: readonly { readonly error: unknown; readonly at: number }[]): unknown {
  return failures.toSorted((a, b) => a.at - b.at).at(-1)?.error;
}
