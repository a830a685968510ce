import type { EditorKind } from '../../core/contracts/engineeringReview.ts';
import type { EngineeringWorkspace } from '../../core/contracts/engineeringWorkspace.ts';

/** An editor that is open above the tasks. */
export interface OpenedEditor {
  readonly kind: EditorKind;
  /** The id of the edited cable or closure. Other editors have no target. */
  readonly target?: string;
  /** The task that the editor was opened from. */
  readonly groupId?: string;
}

/**
 * Returns the requested editor. If its target doesn't exist, the first record of the same kind is edited instead.
 * Undefined if there is no such record.
 */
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
