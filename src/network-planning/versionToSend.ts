import type { Version } from '../core/contracts/fields.ts';
import { type MuffeWorkspace, WorkspaceSaved } from '../core/contracts/networkPlanning.ts';
import { readAnswer } from '../core/contracts/readAnswer.ts';
import type { PlanDraft } from '../editing/writing/planDrafts.ts';

/** The plan version of a save: the one that the choices were made against, without any the loaded one. */
export function versionToSend(
  { planVersion }: Pick<PlanDraft, 'planVersion'>,
  { plan }: Pick<MuffeWorkspace, 'plan'>,
): Version | null {
  return planVersion === undefined ? (plan?.version ?? null) : planVersion;
}

/** The one that a save has led to: it takes the plan several steps further. */
export function readSavedVersion(answer: unknown): Version {
  return readAnswer(WorkspaceSaved, answer).version;
}
