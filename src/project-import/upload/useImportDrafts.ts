import { useCallback, useEffect, useRef, useState } from 'react';
import type { ProjectImportDraft } from '../../core/contracts/projectImports.ts';
import { listImportDrafts } from '../wizard/importClient.ts';

interface DraftList {
  /** Absent until they have come once. */
  readonly drafts?: readonly ProjectImportDraft[];
  readonly error?: unknown;
  readonly isLoading: boolean;
}

/** The company's imports, read anew whenever there is a network again, and when `occasion` changes. */
export function useImportDrafts(online: boolean, occasion: string) {
  const [list, setList] = useState<DraftList>({ isLoading: false });
  const lastReading = useRef<AbortController>(undefined);

  /** Gives the list, unless it fails. */
  const reload = useCallback(async (): Promise<readonly ProjectImportDraft[] | undefined> => {
    lastReading.current?.abort();
    const reading = new AbortController();
    lastReading.current = reading;
    setList((last) => ({ ...last, isLoading: true }));
    try {
      const drafts = await listImportDrafts(reading.signal);
      if (!reading.signal.aborted) setList({ drafts, isLoading: false });
      return drafts;
    } catch (error) {
      if (!reading.signal.aborted) setList(({ drafts }) => ({ drafts, error, isLoading: false }));
      return undefined;
    }
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever changes with it has changed the list
  useEffect(() => {
    if (!online) return;
    void reload();
    return () => {
      lastReading.current?.abort();
      setList((last) => ({ ...last, isLoading: false }));
    };
  }, [online, occasion, reload]);

  return { ...list, reload };
}
