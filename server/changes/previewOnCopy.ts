import { tokenOf } from '../plans/tokenOf.ts';
import { Refusal } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * The outcome of a write that the user sees before confirming it. `preview` must not contain generated ids or
 * times, since they differ on each run. `blocker` is the code of the conflict that forbids the write.
 */
export type Outcome<Preview extends object, Result> =
  | { readonly preview: Preview; readonly blocker: string }
  | { readonly preview: Preview; readonly result: Result };

/** A write that can run on a copy: it must look up all records in the given project. */
export type PreviewedWrite<Preview extends object, Result> = (
  project: ProjectRecord,
) => Outcome<Preview, Result>;

/** Runs a write on a copy. The token identifies the request and its outcome. */
export function previewOnCopy<Preview extends object, Result>(
  project: ProjectRecord,
  asked: unknown,
  write: PreviewedWrite<Preview, Result>,
): Preview & { readonly token: string } {
  const { preview } = write(structuredClone(project));
  return { ...preview, token: tokenOf(asked, preview) };
}

/**
 * Runs a previewed write. Refuses without any change if the write is blocked or its outcome differs from the
 * preview.
 */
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
