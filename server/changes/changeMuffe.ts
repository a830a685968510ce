import type { MuffeChecklistCode } from '../../src/core/contracts/enumerations.ts';
import type { ChecklistItemInput } from '../../src/core/contracts/kvz.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion } from '../Refusal.ts';
import type { DirectionRecord, MuffeRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { tickItem } from './tickItem.ts';
import { writeFields } from './writeFields.ts';

export function tickMuffeItem(
  project: ProjectRecord,
  muffe: MuffeRecord,
  change: Change,
  code: MuffeChecklistCode,
  input: ChecklistItemInput,
): void {
  tickItem(found(muffe.checklist.find((item) => item.code === code)), change, input);
  muffe.updatedAt = change.at;
  const changes = { code, after: { completed: input.completed } };
  logActivity(project, change, 'MUFFE_CHECKLIST_UPDATED', 'Muffe', muffe.id, changes);
}

export function chooseMuffeCassettes(
  project: ProjectRecord,
  muffe: MuffeRecord,
  change: Change,
  { version, ...choice }: { readonly installedCassettes: 6 | 12 | null; readonly version: number },
): void {
  muffe.cassettesVersion = nextVersion(muffe.cassettesVersion, version);
  const changes = writeFields(muffe, change, choice);
  logActivity(project, change, 'MUFFE_CASSETTES_UPDATED', 'Muffe', muffe.id, changes);
}

/** Any of the fields that a crew or the office writes on one direction. */
export function changeDirection(
  project: ProjectRecord,
  muffe: MuffeRecord,
  direction: DirectionRecord,
  change: Change,
  { version, ...fields }: Partial<DirectionFields> & { readonly version: number },
): void {
  direction.version = nextVersion(direction.version, version);
  const changes = writeFields(direction, change, fields);
  direction.updatedById = change.userId;
  muffe.updatedAt = change.at;
  logActivity(project, change, 'CABLE_WORK_UPDATED', 'Muffe', muffe.id, changes);
}

type DirectionFields = Pick<
  DirectionRecord,
  | 'prepared'
  | 'legacySpliced'
  | 'cableLabelInstalled'
  | 'cableLength'
  | 'mikrorohrverband'
  | 'bd'
  | 'technicalNotes'
>;
