import { useEffect, useEffectEvent, useState } from 'react';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';

interface Loaded<Data> {
  readonly key: string;
  readonly data: Data;
}

export interface ImportPart<Data> {
  /** What was loaded last, until something newer is there. */
  readonly data: Data | undefined;
  /** The data belongs to the import as it is now. */
  readonly isCurrent: boolean;
  /** Why the newest couldn't be loaded. */
  readonly error: unknown;
  readonly reload: () => void;
  /** Data that came with the answer to a write counts as loaded for the version that it brought. */
  readonly take: (data: Data, version: number) => void;
}

/**
 * What a panel shows of an import beside its session: loaded anew whenever the import changes, or what is asked for.
 * `query` names that; a newer one cancels the request before it.
 */
export function useImportPart<Data>(
  { sessionId, version, sourceMetadata }: ImportSession,
  fetchPart: (sessionId: string, signal: AbortSignal) => Promise<Data>,
  query = '',
): ImportPart<Data> {
  const isOnline = useIsOnline();
  const [loaded, setLoaded] = useState<Loaded<Data>>();
  const [failed, setFailed] = useState<{ readonly key: string; readonly error: unknown }>();
  const keyOf = (atVersion: number) => JSON.stringify([sessionId, atVersion, query]);
  const key = keyOf(version);
  const isCurrent = loaded?.key === key;
  const error = !isCurrent && failed?.key === key ? failed.error : undefined;

  const load = useEffectEvent((signal: AbortSignal) => {
    fetchPart(sessionId, signal).then(
      (data) => signal.aborted || setLoaded({ key, data }),
      (reason: unknown) => signal.aborted || setFailed({ key, error: reason }),
    );
  });
  const isWanted =
    sourceMetadata.excelSourceAvailable === true && isOnline && !isCurrent && error === undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another key is another request
  useEffect(() => {
    if (!isWanted) return;
    const loading = new AbortController();
    load(loading.signal);
    return () => loading.abort();
  }, [isWanted, key]);

  return {
    data: loaded?.data,
    isCurrent,
    error,
    reload: () => setFailed(undefined),
    take: (data, atVersion) => setLoaded({ key: keyOf(atVersion), data }),
  };
}
