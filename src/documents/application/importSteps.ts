import type {
  ApplicationItem,
  ApplicationPreview,
  ImportApplication,
} from '../../core/contracts/importApplication.ts';
import { CONNECTION_KINDS } from '../../core/contracts/importApplication.ts';

/** In order: document, objects, connections, preview, confirmation, result. */
export const IMPORT_STEPS = [1, 2, 3, 4, 5, 6] as const;
export type ImportStep = (typeof IMPORT_STEPS)[number];

interface Progress {
  readonly application: Pick<ImportApplication['application'], 'status'> | undefined;
  readonly preview: Pick<ApplicationPreview, 'blocked' | 'selectedCount'> | null;
}

/** Whether the user can open the step. */
export function isStepOpen(step: ImportStep, { application, preview }: Progress): boolean {
  if (step === 1) return true;
  if (!application) return false;
  if (step === 4) return preview !== null;
  if (step === 5) return preview !== null && isApplicable(preview);
  return step !== 6 || application.status === 'APPLIED';
}

export function isApplicable({ blocked, selectedCount }: NonNullable<Progress['preview']>): boolean {
  return blocked === 0 && selectedCount > 0;
}

/** Returns which items of the import the server should send for a step. */
export function sectionOf(step: ImportStep): 'OBJECTS' | 'CONNECTIONS' | 'ALL' {
  if (step === 2) return 'OBJECTS';
  return step === 3 ? 'CONNECTIONS' : 'ALL';
}

/** Whether the step lists an item that the server has sent. If the user filters by kind, all of them are listed. */
export function isShownIn(
  step: ImportStep,
  kind: string,
  { objectType }: Pick<ApplicationItem, 'objectType'>,
) {
  return kind !== '' || CONNECTION_KINDS.includes(objectType) === (step === 3);
}
