import { useCallback, useRef } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { UserRef } from '../../core/contracts/fields.ts';
import type { ChecklistItemInput } from '../../core/contracts/kvz.ts';
import type { AssigneeInput, WorkObject } from '../../core/contracts/work.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useHeldObjects } from './useHeldObjects.ts';
import { namesakesQuery } from './useUnlistedObjects.ts';

export type BoardChange =
  | { readonly type: 'assign'; readonly assignee: UserRef | null }
  | { readonly type: 'install'; readonly isDone: boolean };

export type ChangeObject = (object: WorkObject, change: BoardChange) => void;

/**
 * Saves changes on the board, and shows them immediately. `change` always stays the same function, so that memoized
 * cards aren't rerendered.
 */
export function useBoardWrites(projectId: string, list: string) {
  const write = useServerWrite('workBoard', { isList: true });
  const { held, hold } = useHeldObjects(list);

  const latest = useRef<ChangeObject>(undefined);
  latest.current = (object, asked) => {
    const { changed, request } = describeChange(projectId, object, asked);
    hold({ object: changed, outcome: 'sending' });
    write.mutate(request, {
      onSuccess: () => hold({ object: changed, outcome: 'saved' }),
      onError: () => hold({ object, outcome: 'refused' }),
    });
  };
  const change = useCallback<ChangeObject>((...asked) => latest.current?.(...asked), []);
  return { held, change, error: write.error };
}

function describeChange(projectId: string, object: WorkObject, change: BoardChange) {
  const { kind, id, assignmentVersion = 0, installationVersion = 0 } = object;
  const path = apiPath`/projects/${projectId}/work/${kind}/${id}`;
  if (change.type === 'assign') {
    const { assignee } = change;
    return {
      changed: { ...object, assignee, assignmentVersion: assignmentVersion + 1 },
      request: serverWrite<AssigneeInput>(
        'PATCH',
        joinPaths(path, apiPath`/assignee`),
        { version: assignmentVersion, assigneeId: assignee?.id ?? null },
        searchObject(projectId, object, (now) => ({ assigneeId: now.assignee?.id ?? null })),
      ),
    };
  }
  return {
    changed: {
      ...object,
      installationComplete: change.isDone,
      installationVersion: installationVersion + 1,
    },
    request: serverWrite<ChecklistItemInput>(
      'PATCH',
      joinPaths(path, apiPath`/milestone`),
      { version: installationVersion, completed: change.isDone },
      searchObject(projectId, object, (now) => ({ completed: now.installationComplete ?? false })),
    ),
  };
}

/** Searches for the object itself: after the change, the filtered list may not contain it any more. */
function searchObject(
  projectId: string,
  object: WorkObject,
  read: (object: WorkObject) => Partial<AssigneeInput & ChecklistItemInput>,
) {
  return searchChange(namesakesQuery(projectId, object), (objects) => {
    const found = objects.find(({ id }) => id === object.id);
    return found && read(found);
  });
}
