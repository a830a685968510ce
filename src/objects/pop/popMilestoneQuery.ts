import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import { WorkObject } from '../../core/contracts/work.ts';
import type { PopPlace } from './popPath.ts';

/** The POP's entry in the project's list of work, which contains the state of its installation. */
export function popMilestoneQuery({ projectId, id }: PopPlace) {
  return {
    ...readAllQuery(
      queryKeys.popMilestone(projectId, id),
      apiPath`/projects/${projectId}/work?kind=Pop`,
      WorkObject,
      { listField: 'objects' },
    ),
    refetchInterval: repeatAfterFailure,
    select(objects: readonly WorkObject[]): WorkObject {
      const object = objects.find((candidate) => candidate.id === id);
      if (!object) throw new ApiError(404, 'NOT_FOUND');
      return object;
    },
  };
}
