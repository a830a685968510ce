import { useEffect } from 'react';
import type { WorkFigures, WorkObject } from '../../core/contracts/work.ts';
import type { CompleteList, ListedEntry } from '../packages/listedState.ts';
import { useOfflineData } from './useOfflineData.ts';
import { useOfflineLayer } from './useOfflineLayer.ts';

// These hooks prefetch what a server list shows but the device lacks: the user may open it next, without a signal.

export function useRefreshStoredProjects(listed: readonly { readonly id: string }[] | undefined): void {
  const layer = useOfflineLayer();
  const isEnabled = useIsEnabled();
  useEffect(() => {
    if (isEnabled && listed) layer.refreshStoredProjects(listed.map(({ id }) => id));
  }, [layer, listed, isEnabled]);
}

interface ListedObject extends WorkObject {
  /** Absent if all objects belong to the `projectId` passed to the hook. */
  readonly project?: { readonly id: string };
}

/** Downloads the listed objects that are missing or outdated on the device. */
export function useRefreshStoredWork(listed: readonly ListedObject[] | undefined, projectId = ''): void {
  const layer = useOfflineLayer();
  const isEnabled = useIsEnabled();
  useEffect(() => {
    if (!isEnabled || !listed) return;
    const projectOf = ({ project }: ListedObject) => project?.id ?? projectId;
    for (const id of new Set(listed.map(projectOf))) {
      layer.refreshStoredWork(
        id,
        listed.filter((object) => projectOf(object) === id),
      );
    }
  }, [layer, listed, projectId, isEnabled]);
}

/** Refreshes what the device would list differently without a network: see `refreshStoredList`. */
export function useRefreshStoredList(
  list: CompleteList,
  listed: readonly ListedEntry[] | undefined,
  projectId?: string,
): void {
  const layer = useOfflineLayer();
  const isEnabled = useIsEnabled();
  useEffect(() => {
    if (isEnabled && listed) layer.refreshStoredList(list, listed, projectId);
  }, [layer, list, listed, projectId, isEnabled]);
}

/** Keeps the device's copy as new as the numbers shown, so that going offline never shows older ones. */
export function useRefreshStoredSummary(projectId: string, summary: WorkFigures | undefined): void {
  const layer = useOfflineLayer();
  const isEnabled = useIsEnabled();
  useEffect(() => {
    if (isEnabled && summary) layer.refreshStoredSummary(projectId, summary);
  }, [layer, projectId, summary, isEnabled]);
}

function useIsEnabled(): boolean {
  const { localOnly, ready } = useOfflineData();
  return ready && !localOnly;
}
