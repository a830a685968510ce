/*
 * Lets administrators preview a deletion, move a project to the trash, restore it, and list their
 * company's trash. Both commands first check the state of the project, then the version and the
 * typed name, and only then change anything, so that a refusal leaves the project as it was.
 */
import { isNameTyped, TrashCommandInput } from '../../src/core/contracts/projectTrash.ts';
import { moveToTrash, takeFromTrash } from '../changes/changeTrash.ts';
import { type ProjectCall, projectRequest, request } from '../http/request.ts';
import { nextVersion, Refusal } from '../Refusal.ts';
import { pageOfViews } from '../views/takePage.ts';
import { daysToRestore, isInTrash, trashedProjectView, trashPreview } from '../views/trashView.ts';

/**
 * The commands must also reach a project in the trash, which other routes answer with 410. Once
 * makes a repeated request id succeed without running the handler's checks again.
 */
const command = { adminOnly: true, once: true, inTrash: true } as const;

/** Moving a project to the trash, and restoring it. */
export const trashRequests = [
  projectRequest('GET /trash-preview', { adminOnly: true }, ({ project }) => trashPreview(project)),

  projectRequest('POST /trash', command, (call) => {
    if (isInTrash(call.project)) throw new Refusal(409, 'PROJECT_ALREADY_DELETED');
    checkCommand(call);
    moveToTrash(call.project, call.change());
    return {};
  }),

  projectRequest('POST /restore', command, (call) => {
    if (!isInTrash(call.project)) throw new Refusal(409, 'PROJECT_NOT_DELETED');
    // The deadline is checked before the user's input, so an expired project is refused as such
    // even if the name is wrong, too.
    if (daysToRestore(call.project.deletedAt) === 0) throw new Refusal(409, 'PROJECT_RESTORE_EXPIRED');
    checkCommand(call);
    takeFromTrash(call.project, call.change());
    return {};
  }),

  request('GET /project-trash', { adminOnly: true }, ({ store, user, query }) => {
    const trashed = [...store.records.projects.values()]
      .filter(isInTrash)
      .filter(({ companyId }) => companyId === user.companyId)
      .sort((a, b) => b.deletedAt.localeCompare(a.deletedAt));
    return pageOfViews(query, trashed, (project) => trashedProjectView(store, project));
  }),
];

/** Checks that the user has seen the current version of the project, and has typed its name exactly. */
function checkCommand({ project, read }: ProjectCall): void {
  const { version, confirmName } = read(TrashCommandInput);
  // Called only for its check: it refuses a version that isn't the current one, and the result
  // isn't needed here.
  nextVersion(project.version, version);
  if (!isNameTyped(confirmName, project.name)) throw new Refusal(409, 'PROJECT_NAME_MISMATCH');
}
