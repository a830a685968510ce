import type { ImportDiff } from '../../core/contracts/projectImports.ts';
import { toSearchText } from '../../core/display/toSearchText.ts';

export interface SeparateCopy {
  readonly isChosen: boolean;
  readonly name: string;
}

/** Whether a project of its own may be created beside those that match: its name has to differ from theirs. */
export function isSeparateCopyValid(diff: ImportDiff, { isChosen, name }: SeparateCopy): boolean {
  const wanted = normalize(name);
  const isTaken = diff.matchedProjects.some((project) => normalize(project.name) === wanted);
  return !diff.canApply && isChosen && wanted !== '' && !isTaken;
}

/** The name that the project gets when it becomes one of its own beside those that match. */
export function separateNameOf(diff: ImportDiff, { isChosen, name }: SeparateCopy): string | undefined {
  return !diff.canApply && isChosen ? name.trim() : undefined;
}

function normalize(name: string): string {
  return toSearchText(name).trim();
}
