import { useEffect } from 'react';
import type { WorkFigures, WorkObject } from '../../core/contracts/work.ts';
import { useOfflineData } from './useOfflineData.ts';
import { useOfflineLayer } from './useOfflineLayer.ts';

// What a list of the server names, the device fetches where it lacks it: the next step may lead there without a signal.

export function useFollowedProjects(listed: readonly { readonly id: string }[] | undefined): void {
  const layer = useOfflineLayer();
  const isFollowed = useIsFollowed();
  useEffect(() => {
    if (isFollowed && listed) layer.followProjects(listed.map(({ id }) => id));
  }, [layer, listed, isFollowed]);
}

interface ListedObject extends WorkObject {
  /** Absent where all objects are of the same one. */
  readonly project?: { readonly id: string };
}

/** Work that the device knows in another state is fetched anew, too. */
export function useFollowedWork(listed: readonly ListedObject[] | undefined, projectId = ''): void {
  const layer = useOfflineLayer();
  const isFollowed = useIsFollowed();
  useEffect(() => {
    if (!isFollowed || !listed) return;
    const projectOf = ({ project }: ListedObject) => project?.id ?? projectId;
    for (const id of new Set(listed.map(projectOf))) {
      layer.followWork(
        id,
        listed.filter((object) => projectOf(object) === id),
      );
    }
  }, [layer, listed, projectId, isFollowed]);
}

/** Whoever has seen a project's figures sees none that are older when the server goes. */
export function useFollowedSummary(projectId: string, summary: WorkFigures | undefined): void {
  const layer = useOfflineLayer();
  const isFollowed = useIsFollowed();
  useEffect(() => {
    if (isFollowed && summary) layer.followSummary(projectId, summary);
  }, [layer, projectId, summary, isFollowed]);
}

function useIsFollowed(): boolean {
  const { localOnly, ready } = useOfflineData();
  return ready && !localOnly;
}
