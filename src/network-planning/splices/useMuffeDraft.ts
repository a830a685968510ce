import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
import type { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useMarkDraftDirty } from '../../editing/forms/useMarkDraftDirty.ts';
import { findFaultyPairs } from './findFaultyPairs.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { listFreed } from './muffeMapping.ts';
import {
  changeChoices,
  hasChoices,
  type MuffeChoices,
  type MuffePlace,
  rebaseDraft,
  reconcileDraft,
  removeSaved,
  startMuffeDraft,
} from './muffePlanDraft.ts';
import { listConnected } from './muffePlanState.ts';
import type { MuffeWorkspaceProps } from './muffeWorkspaceProps.ts';

type Place = Pick<MuffeWorkspaceProps, 'projectId' | 'muffeId' | 'workspace'> & { readonly tubes: TubeIndex };

export type MuffeDraft = ReturnType<typeof useMuffeDraft>;

/** Holds the choices for a closure while the user visits other screens, in step with the server's data. */
export function useMuffeDraft({ projectId, muffeId, workspace, tubes }: Place) {
  const key = `owner-plan:${projectId}${muffeId}`;
  const [draft, setDraft, reset] = useDraftState(key, () => startMuffeDraft(muffeId));
  const release = useMarkDraftDirty(key, hasChoices(draft));
  // Whether the choices have been saved, and nothing has changed since.
  const [isSaved, setIsSaved] = useState(false);

  // A layout effect, so that outdated choices are never painted.
  useLayoutEffect(() => {
    setDraft((current) => reconcileDraft(current, workspace, tubes));
  }, [setDraft, workspace, tubes]);

  const change = useCallback(
    (choose: (choices: MuffeChoices) => Partial<MuffeChoices>) => {
      setIsSaved(false);
      setDraft((current) => changeChoices(current, choose(current), workspace));
    },
    [setDraft, workspace],
  );

  const { mapping, reserves } = draft;
  const reserved = useMemo(() => {
    const freed = listFreed(mapping);
    const saved = workspace.reserves.map(({ tubeId }) => tubeId);
    return new Set([...saved, ...reserves].filter((id) => !freed.has(id)));
  }, [workspace, mapping, reserves]);
  const faults = useMemo(
    () => findFaultyPairs(mapping, { workspace, tubes, reserved }),
    [mapping, workspace, tubes, reserved],
  );
  const connected = useMemo(
    () => listConnected(workspace, { mapping }, faults),
    [workspace, mapping, faults],
  );

  return {
    draft,
    /** Reasons why selected pairs can't be saved, by the id of the feeder's tube. */
    faults,
    /** Ids of the feeders' tubes whose splice is saved, or selected and can be saved. */
    connected,
    /** Ids of the tubes in reserve, both saved and unsaved. */
    reserved,
    isSaved,
    change,
    reset,
    openPlace(place: Partial<MuffePlace>) {
      setIsSaved(false);
      setDraft((current) => ({ ...current, ...place }));
    },
    finishSave(sent: MuffeChoices) {
      setIsSaved(true);
      let rest: MuffeChoices = sent;
      setDraft((current) => {
        const next = removeSaved(current, sent);
        rest = next;
        return next;
      });
      if (!hasChoices(rest)) release();
    },
    rebase(loaded: MuffeWorkspace) {
      setDraft((current) => rebaseDraft(current, loaded));
    },
  };
}
