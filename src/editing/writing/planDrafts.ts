import { z } from 'zod';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { Version } from '../../core/contracts/fields.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import type { DraftStore } from '../forms/DraftStoreContext.ts';

/** A draft with choices for the splice plan of a closure or POP that nobody has saved yet. */
export interface PlanDraft {
  /** The closure or POP. */
  readonly ownerId: string;
  /** The plan version that they were made against: null without a plan, undefined while nothing is chosen. */
  readonly planVersion?: Version | null | undefined;
  /** What the server made of them. It holds for that version alone. */
  readonly preview?: unknown;
}

interface PlanStep {
  readonly ownerId: string;
  readonly from: unknown;
  readonly to: Version;
}

/**
 * Lets one's own write to a plan leave one's other choices for it up to date: those made against the version that it was
 * sent with go on from the answer's.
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

/** Choices for a plan that can't be edited any more aren't unsaved: nobody can see or save them. */
export function releasePlanDrafts({ store, dirty }: DraftStore, ownerId: string): void {
  for (const [key, draft] of store) {
    if (isPlanDraft(draft) && draft.ownerId === ownerId) dirty.delete(key);
  }
}

/** The step that a plan took by a write; `plan` is the answer, if that is a plan. */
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
