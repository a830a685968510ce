import type { Version } from '../core/contracts/fields.ts';
import { type MuffeWorkspace, WorkspaceSaved } from '../core/contracts/networkPlanning.ts';
import { readAnswer } from '../core/contracts/readAnswer.ts';
import type { PlanDraft } from '../editing/writing/planDrafts.ts';

/** Returns the plan version for a save: the one that the choices are based on, or else the loaded one. */
export function versionToSend(
  { planVersion }: Pick<PlanDraft, 'planVersion'>,
  { plan }: Pick<MuffeWorkspace, 'plan'>,
): Version | null {
  return planVersion === undefined ? (plan?.version ?? null) : planVersion;
}

/** Returns the plan's version after a save, which may increment it by more than one. */
export function readSavedVersion(answer: unknown): Version {
  return readAnswer(WorkspaceSaved, answer).version;
}
