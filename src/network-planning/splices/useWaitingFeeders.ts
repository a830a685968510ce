import { useContext, useState } from 'react';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import type { HkDraft } from './BulkHkMapping.tsx';
import type { TubeIndex } from './indexWorkspace.ts';
import type { MuffeWorkspaceProps } from './muffeWorkspaceProps.ts';

type Place = Pick<MuffeWorkspaceProps, 'projectId' | 'muffeId' | 'workspace'> & { readonly tubes: TubeIndex };

/**
 * Returns the feeders for which tubes are selected but not assigned yet, and a function that updates this list. The
 * list doesn't update by itself, since rerendering the whole plan at every click would be slow.
 */
export function useWaitingFeeders(place: Place): readonly [readonly PlanningCable[], () => void] {
  const { projectId, muffeId, workspace, tubes } = place;
  const drafts = useContext(DraftStoreContext);
  const listWaiting = () =>
    workspace.cables.filter(({ id }) => {
      const draft = drafts?.store.get(hkDraftKey(projectId, muffeId, id));
      return isHkDraft(draft) && hasTicks(draft, tubes);
    });
  const nameWaiting = () =>
    listWaiting()
      .map(({ id }) => id)
      .join();
  const [, remember] = useState(nameWaiting);
  return [listWaiting(), () => remember(nameWaiting())];
}

export function hkDraftKey(projectId: string, muffeId: string, feederId: string): string {
  return `muffe-batch:${projectId}${muffeId}${feederId}`;
}

/** Whether tubes are selected. Ignores those of removed cables, which the user couldn't deselect. */
export function hasTicks({ selected }: Pick<HkDraft, 'selected'>, tubes: TubeIndex): boolean {
  return [...selected].some((id) => tubes.byId.has(id));
}

function isHkDraft(draft: unknown): draft is HkDraft {
  return typeof draft === 'object' && draft !== null && 'selected' in draft;
}
