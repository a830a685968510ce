import type { EditorKind } from '../../core/contracts/engineeringReview.ts';
import type { EngineeringWorkspace } from '../../core/contracts/engineeringWorkspace.ts';

/** An editor above the tasks. */
export interface OpenedEditor {
  readonly kind: EditorKind;
  /** The cable or closure that it changes; the other editors have none. */
  readonly target?: string;
  /** The task that it settles. */
  readonly groupId?: string;
}

/** Gives the editor for what was asked, or for the first record of its kind; none when there is no record. */
export function chooseEditor(
  { kind, target, groupId }: OpenedEditor,
  workspace: EngineeringWorkspace,
): OpenedEditor | undefined {
  const ids = targetsOf(kind, workspace);
  const known = target !== undefined && ids?.includes(target) ? target : ids?.[0];
  if (ids && known === undefined) return undefined;
  return { kind, ...(known !== undefined && { target: known }), ...(groupId !== undefined && { groupId }) };
}

export function isTargetThere({ kind, target }: OpenedEditor, workspace: EngineeringWorkspace): boolean {
  return target === undefined || targetsOf(kind, workspace)?.includes(target) === true;
}

function targetsOf(kind: EditorKind, workspace: EngineeringWorkspace): readonly string[] | undefined {
  switch (kind) {
    case 'CABLE_EDITOR':
      return workspace.cables.map(({ id }) => id);
    case 'EVS_EDITOR':
      return workspace.evsByCable.map(({ cableId }) => cableId);
    case 'MUFFE_SPLICE_EDITOR':
      return workspace.muffes.map(({ id }) => id);
    default:
      return undefined;
  }
}
