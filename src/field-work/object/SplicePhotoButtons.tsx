import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import { PhotoQuickAdd } from '../../photos/PhotoQuickAdd.tsx';
import { splicePhotoScope } from '../../photos/photoScopes.ts';
import type { BlockProps } from './ObjectWork.ts';

interface Props extends Pick<BlockProps, 'onComment'> {
  readonly assignment: WorkAssignment;
  readonly projectId: string;
  readonly object: Pick<WorkObject, 'id' | 'kind'>;
  /** The name of the splice. Needed if the buttons aren't in a group with this name. */
  readonly label?: string | undefined;
}

/** Buttons that start a photo of a splice, or a comment on it. */
export function SplicePhotoButtons({ assignment, projectId, object, label, onComment }: Props) {
  const scope = splicePhotoScope(assignment);
  return (
    scope && (
      <PhotoQuickAdd
        projectId={projectId}
        objectId={object.id}
        kind={object.kind}
        scope={scope}
        label={label}
        onComment={() => onComment(`assignmentId:${assignment.id}`)}
      />
    )
  );
}
