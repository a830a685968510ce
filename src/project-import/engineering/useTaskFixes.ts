/*
 * Lets a caller request a fix by its group id and name, and sends it through the shared
 * engineering action. The request carries no draft: findFix looks the fix up in the review at hand
 * when the draft is built, so what is sent follows the current groups and workspace.
 */
import type { EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { EditorProps } from './EditorProps.ts';
import { explainRefusal } from './explainRefusal.ts';
import { fixesOf, type TaskFix } from './taskFixes.ts';
import { type EngineeringWork, useEngineeringAction } from './useEngineeringAction.ts';

interface WantedFix {
  readonly groupId: string;
  readonly name: TaskFix['name'];
}

export type TaskFixes = EngineeringWork<WantedFix>;

/**
 * Provides the fixes of all tasks, one at a time. A saved fix closes an open editor only if that has no unsaved
 * input.
 */
export function useTaskFixes(
  props: Pick<EditorProps, 'session' | 'review' | 'online' | 'onApplied'>,
): TaskFixes {
  return useEngineeringAction<WantedFix>({
    ...props,
    groupId: (wanted) => wanted.groupId,
    // A fix that the review no longer offers gives an error code instead of a draft.
    build: (wanted) => findFix(wanted, props.review)?.draft ?? 'projectImport.errors.REVIEW_REVISION_STALE',
    forgetSent() {},
    explain: explainRefusal,
    onApplied: (session, review, impact) => props.onApplied(session, review, impact, true),
  });
}

function findFix(
  { groupId, name }: WantedFix,
  { groups, workspace }: EngineeringReview,
): TaskFix | undefined {
  const group = groups.find(({ id }) => id === groupId);
  return group && fixesOf(group, workspace).find((fix) => fix.name === name);
}
