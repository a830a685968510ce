/*
 * Compares an import with the company's existing projects and returns whether it can be applied,
 * what blocks it and what the matching projects contain. A single match is enough to block the
 * import.
 */
import type { ImportDiff } from '../../src/core/contracts/projectImports.ts';
import { toSearchText } from '../../src/core/display/toSearchText.ts';
import type { ImportRecord } from '../records/projectImports.ts';
import type { Records } from '../Store.ts';

/** Finds the company's other projects with the same name and locality, which the import would duplicate. */
export function compareProjects(
  { projects }: Pick<Records, 'projects'>,
  { companyId, applied }: Pick<ImportRecord, 'companyId' | 'applied'>,
  { name, locality }: { readonly name: string; readonly locality: string },
): ImportDiff {
  // Both values go through the same conversion and are trimmed, so spaces around a name don't hide
  // a duplicate.
  const isSame = (a: string, b: string) => toSearchText(a).trim() === toSearchText(b).trim();
  // Deleted projects don't count, nor does the one recorded in `applied`. Without that record the
  // id is undefined and excludes nothing.
  const matches = [...projects.values()].filter(
    (project) =>
      project.companyId === companyId &&
      project.deletedAt === null &&
      project.id !== applied?.projectId &&
      isSame(project.name, name) &&
      isSame(project.locality, locality),
  );
  return {
    canApply: matches.length === 0,
    blockingReasons: matches.length === 0 ? [] : ['EXISTING_PROJECT_REQUIRES_REVIEW'],
    matchedProjects: matches.map(({ id, kvz, muffen, pops, cables, ...project }) => ({
      projectId: id,
      name: project.name,
      locality: project.locality,
      existingCounts: { kvzs: kvz.size, muffes: muffen.size, pops: pops.size, cables: cables.size },
    })),
  };
}
