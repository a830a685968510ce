import type { Change } from '../Change.ts';
import { nextVersion } from '../Refusal.ts';
import type { PopRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { writeFields } from './writeFields.ts';

export function setPopInstallation(
  project: ProjectRecord,
  pop: PopRecord,
  change: Change,
  input: { readonly completed: boolean; readonly version: number },
): void {
  pop.installationVersion = nextVersion(pop.installationVersion, input.version);
  const changes = writeFields(pop, change, { installationCompleted: input.completed });
  logActivity(project, change, 'POP_INSTALLATION_UPDATED', 'Pop', pop.id, changes);
}
