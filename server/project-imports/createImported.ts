import type { ImportIssue, ImportModel } from '../../src/core/contracts/importModel.ts';
import type { AppliedCounts } from '../../src/core/contracts/projectImports.ts';
import type { ImportWarning } from '../../src/core/contracts/projects.ts';
import type { Change } from '../Change.ts';
import { createProject } from '../changes/createProject.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { ImportApproval } from '../records/projectImports.ts';
import { addNetwork } from './addNetwork.ts';
import { addPlans } from './addPlans.ts';
import { countPlans } from './countPlans.ts';
import { noteOf } from './noteOf.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** Creates the project of an import without storing it, so that a refusal halfway leaves nothing behind. */
export function createImported(
  companyId: string,
  change: Change,
  model: ImportModel,
  { projectName, targetPlanStatus }: Pick<ImportApproval, 'projectName' | 'targetPlanStatus'>,
  language: IssueLanguage,
): ProjectRecord {
  const { name, locality, description } = model.project;
  const { documentVersion: version, customer, designer } = model.sourceMeta;
  const project = createProject({ projects: new Map() }, change, companyId, {
    name: projectName ?? name,
    locality,
    description: noteOf(language, description, { version, customer, designer }),
    status: 'ACTIVE',
  });
  const network = addNetwork(project, change, model, language);
  addPlans(project, change, model, network, targetPlanStatus);
  project.importWarnings = model.issues
    .filter(({ severity }) => severity === 'WARNING')
    .map((issue) => toWarning(model, issue));
  return project;
}

/** Omits sheet and row, since the message already names them. */
function toWarning({ kvzs, cables }: ImportModel, { code, message, objectKey }: ImportIssue): ImportWarning {
  // Warnings about a cabinet's cable are shown at the cabinet.
  const concerned = cables.find(({ key }) => key === objectKey)?.endB.key ?? objectKey;
  return { code, message, objectKey: kvzs.find(({ key }) => key === concerned)?.number ?? null };
}

/**
 * Counts the objects of a new project as the wizard shows them. Skips the item `CASSETTES` of a cabinet's
 * checklist, since crews count cassettes instead of checking them off.
 */
export function countCreated({ kvz, muffen, evs, cables }: ProjectRecord, model: ImportModel): AppliedCounts {
  const { muffeSplices, popSplices, muffeReserves, popReserves } = countPlans(model);
  return {
    kvzs: kvz.size,
    muffes: muffen.size,
    evsUnits: evs.size,
    cables: cables.size,
    kvzChecklists: [...kvz.values()]
      .flatMap(({ checklist }) => checklist)
      .filter(({ code }) => code !== 'CASSETTES').length,
    muffeChecklists: [...muffen.values()].flatMap(({ checklist }) => checklist).length,
    muffeAssignments: muffeSplices,
    popAssignments: popSplices,
    muffeReserves,
    popReserves,
  };
}
