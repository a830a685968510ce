import type { ImportDiff } from '../../core/contracts/projectImports.ts';
import { toSearchText } from '../../core/display/toSearchText.ts';

export interface SeparateCopy {
  readonly isChosen: boolean;
  readonly name: string;
}

/** Whether a separate project may be created beside the matching ones: its name has to differ from theirs. */
export function isSeparateCopyValid(diff: ImportDiff, { isChosen, name }: SeparateCopy): boolean {
  const wanted = normalize(name);
  const isTaken = diff.matchedProjects.some((project) => normalize(project.name) === wanted);
  return !diff.canApply && isChosen && wanted !== '' && !isTaken;
}

function normalize(name: string): string {
  return toSearchText(name).trim();
}
