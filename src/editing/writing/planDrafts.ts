import { z } from 'zod';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { Version } from '../../core/contracts/fields.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import type { DraftStore } from '../forms/DraftStoreContext.ts';

/** A draft with unsaved choices for the splice plan of a closure or POP. */
export interface PlanDraft {
  /** Id of the closure or POP. */
  readonly ownerId: string;
  /**
   * The version of the plan on which the choices are based. Null if there is no plan yet; undefined if nothing is
   * chosen.
   */
  readonly planVersion?: Version | null | undefined;
  /** The server's preview of the choices, which is only valid for this version. */
  readonly preview?: unknown;
}

interface PlanStep {
  readonly ownerId: string;
  readonly from: unknown;
  readonly to: Version;
}

/**
 * Updates the user's other drafts for a plan after a write to it: those based on the version that was sent continue
 * from the version in the answer.
 */
export function movePlanDrafts({ store, shown }: DraftStore, { ownerId, from, to }: PlanStep): void {
  for (const [key, draft] of store) {
    if (!isPlanDraft(draft) || draft.ownerId !== ownerId || draft.planVersion === undefined) continue;
    if (draft.planVersion !== from) continue;
    const moved: PlanDraft = { ...draft, planVersion: to, preview: undefined };
    store.set(key, moved);
    shown.get(key)?.(moved);
  }
}

/** Returns the user's drafts for the plan of a closure or POP. */
export function listPlanDrafts({ store }: DraftStore, ownerId: string): readonly PlanDraft[] {
  return [...store.values()].filter(isPlanDraft).filter((draft) => draft.ownerId === ownerId);
}

/** Must only be called while no form shows the drafts. */
export function discardPlanDrafts({ store, dirty }: DraftStore, ownerId: string): void {
  for (const [key, draft] of store) {
    if (!isPlanDraft(draft) || draft.ownerId !== ownerId) continue;
    store.delete(key);
    dirty.delete(key);
  }
}

/** Returns the versions of a plan before and after a write. `plan` is the answer if that is a whole plan. */
export function readPlanStep(
  { path, body }: Pick<ServerWrite, 'path' | 'body'>,
  answer: unknown,
  plan: { readonly ownerId: string; readonly version: Version } | undefined,
): PlanStep | undefined {
  if (plan) return { ownerId: plan.ownerId, from: body.version, to: plan.version };
  const [, ownerId] = /\/planning-workspace\/[A-Z]+\/([^/]+)\/save$/.exec(path) ?? [];
  const saved = tryAnswer(Saved, answer);
  return ownerId && saved.success ? { ownerId, from: body.version, to: saved.data.version } : undefined;
}

const Saved = z.object({ version: Version });

function isPlanDraft(draft: unknown): draft is PlanDraft {
  return typeof draft === 'object' && draft !== null && 'ownerId' in draft;
}
