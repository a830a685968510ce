import { type UseMutationResult, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useId, useState } from 'react';
import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import {
  type CloudDrive,
  DRIVE_PATHS,
  type DriveConfigInput,
  DriveConsentRequest,
  type PhotoStorageProvider,
  PhotoStorageState,
  StorageTestResult,
} from '../../core/contracts/photoStorage.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { type Failures, useFailures } from './useFailures.ts';

const queryKey = queryKeys.photoStorage();

export type PhotoStorage = ReturnType<typeof usePhotoStorage>;

/** How the last attempt to connect a drive went; `reason` is the drive's own word. */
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

/** Where the company's photos are kept, and everything that an administrator can do about it. */
export function usePhotoStorage() {
  const cache = useQueryClient();
  const { localOnly } = useOfflineData();
  const failures = useFailures();
  const [openConsent, setOpenConsent] = useState<OpenConsent>();
  const [outcome, setOutcome] = useState<ConnectionOutcome>();
  const storage = useQuery({
    queryKey,
    queryFn: async () => PhotoStorageState.parse(await apiFetch(apiPath`/storage/photo`)),
    enabled: !localOnly,
    retry: false,
  });
  const reload = () => void cache.invalidateQueries({ queryKey });

  const test = useStorageAction<void, StorageTestResult>(
    failures,
    async () => StorageTestResult.parse(await post(apiPath`/storage/photo/test`)),
    () => {
      // What was connected before may have failed now.
      setOutcome(undefined);
      reload();
    },
  );
  const startConsent = useStorageAction(
    failures,
    async (drive: CloudDrive) => {
      const answer = await post(apiPath`/storage/photo/${DRIVE_PATHS[drive]}/connect/start`);
      return { drive, ...DriveConsentRequest.parse(answer) };
    },
    (consent) => {
      setOpenConsent(consent);
      setOutcome(undefined);
      test.reset();
    },
  );
  const completeConsent = useStorageAction(
    failures,
    ({ drive, code, state }: GivenConsent) =>
      post(apiPath`/storage/photo/${DRIVE_PATHS[drive]}/connect/complete`, { code: code.trim(), state }),
    () => {
      setOpenConsent(undefined);
      setOutcome({ type: 'connected' });
      reload();
    },
  );
  const choose = useStorageAction(
    failures,
    (provider: PhotoStorageProvider) =>
      apiFetch(apiPath`/storage/photo/provider`, { method: 'PATCH', body: JSON.stringify({ provider }) }),
    () => {
      test.reset();
      reload();
    },
  );
  const disconnect = useStorageAction(
    failures,
    (drive: CloudDrive) => post(apiPath`/storage/photo/${DRIVE_PATHS[drive]}/disconnect`),
    () => {
      setOpenConsent(undefined);
      setOutcome(undefined);
      test.reset();
      reload();
    },
  );

  return {
    state: storage.data,
    isLoading: storage.isPending,
    error: latestError([...failures.standing, { error: storage.error, at: storage.errorUpdatedAt }]),
    failures,
    openConsent,
    outcome,
    setOutcome,
    test,
    startConsent,
    completeConsent,
    choose,
    disconnect,
  };
}

/** Saves the access data of one drive. */
export function useDriveConfig(
  failures: Failures,
  drive: CloudDrive,
  onSaved: () => void,
): UseMutationResult<unknown, Error, DriveConfigInput> {
  const cache = useQueryClient();
  return useStorageAction(
    failures,
    (config) =>
      apiFetch(apiPath`/storage/photo/${DRIVE_PATHS[drive]}/config`, {
        method: 'PUT',
        body: JSON.stringify(config),
      }),
    () => {
      onSaved();
      void cache.invalidateQueries({ queryKey });
    },
  );
}

function useStorageAction<Input, Answer>(
  failures: Failures,
  send: (input: Input) => Promise<Answer>,
  onDone: (answer: Answer) => void,
): UseMutationResult<Answer, Error, Input> {
  const action = useId();
  return useMutation({
    mutationFn: send,
    onMutate: () => failures.forget(action),
    onSuccess: onDone,
    onError: (error) => failures.report(action, error),
  });
}

function latestError(failures: readonly { readonly error: unknown; readonly at: number }[]): unknown {
  return failures.toSorted((a, b) => a.at - b.at).at(-1)?.error;
}

function post(path: ApiPath, body: object = {}): Promise<unknown> {
  return apiFetch(path, { method: 'POST', body: JSON.stringify(body) });
}
