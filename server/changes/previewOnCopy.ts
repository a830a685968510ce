import { tokenOf } from '../plans/tokenOf.ts';
import { Refusal } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * What a write does, as the user sees it before he confirms. The preview holds no id and no time that the write makes
 * up: they differ with each run. A blocker is the code of what forbids the write.
 */
export type Outcome<Preview extends object, Result> =
  | { readonly preview: Preview; readonly blocker: string }
  | { readonly preview: Preview; readonly result: Result };

/** Finds all that it changes in the project that it is given, which may be a copy. */
export type PreviewedWrite<Preview extends object, Result> = (
  project: ProjectRecord,
) => Outcome<Preview, Result>;

/** Does the write on a copy. The token stands for what was asked and what came of it. */
export function previewOnCopy<Preview extends object, Result>(
  project: ProjectRecord,
  asked: unknown,
  write: PreviewedWrite<Preview, Result>,
): Preview & { readonly token: string } {
  const { preview } = write(structuredClone(project));
  return { ...preview, token: tokenOf(asked, preview) };
}

/** Does what was previewed, or nothing when it is forbidden or would no longer do the same. */
export function applyPreviewed<Preview extends object, Result>(
  project: ProjectRecord,
  asked: unknown,
  token: string,
  write: PreviewedWrite<Preview, Result>,
  staleCode = 'STALE_WRITE',
): Result {
  const trial = write(structuredClone(project));
  resultOf(trial);
  if (tokenOf(asked, trial.preview) !== token) throw new Refusal(409, staleCode);
  return resultOf(write(project));
}

function resultOf<Result>(outcome: Outcome<object, Result>): Result {
  if ('blocker' in outcome) throw new Refusal(409, outcome.blocker);
  return outcome.result;
}
