/*
 * Creates an empty project for a company, adds it to the stored projects and logs this as an
 * activity of the project itself.
 */
import type { ProjectInput } from '../../src/core/contracts/projects.ts';
import type { Change } from '../Change.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Records } from '../Store.ts';
import { logActivity } from './logActivity.ts';

export function createProject(
  records: Pick<Records, 'projects'>,
  change: Change,
  companyId: string,
  input: ProjectInput,
): ProjectRecord {
  // The collections must exist from the start, because functions such as createKvz and
  // createBundle write to them without creating them. The input is spread before the deletion
  // fields and the collections, so it can't replace those, though it could replace what stands
  // above it.
  const project: ProjectRecord = {
    id: change.newId(),
    companyId,
    createdAt: change.at,
    updatedAt: change.at,
    version: 0,
    ...input,
    deletedAt: null,
    deletedById: null,
    withdrawnUserIds: [],
    importWarnings: [],
    kvz: new Map(),
    schachts: new Map(),
    muffen: new Map(),
    pops: new Map(),
    evs: new Map(),
    cables: new Map(),
    cablesOutside: new Map(),
    tubes: new Map(),
    continuities: [],
    bundles: new Map(),
    plans: new Map(),
    comments: new Map(),
    photos: new Map(),
    sourceDocuments: [],
    sourceCorrections: new Map(),
    errorReports: new Map(),
    proposals: new Map(),
    technicalChanges: new Map(),
    documents: new Map(),
    regions: new Map(),
    importEntries: new Map(),
    analyses: new Map(),
    referenceData: new Map(),
    importApplications: new Map(),
    auditBatches: new Map(),
    activity: [],
    appliedOperations: new Map(),
    blockedDevices: new Map(),
  };
  // The id is the key, as with the objects inside a project, so a record can be fetched without a
  // search.
  records.projects.set(project.id, project);
  logActivity(project, change, 'PROJECT_CREATED', 'Project', project.id);
  return project;
}
