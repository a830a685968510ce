/*
 * Adds splices to a POP's plan from either of two body formats. Both are brought to one shape,
 * then the versions and documents sent along are checked before addSplices writes.
 */
import {
  PopAssignmentBatchInput,
  PopAssignmentInput,
  PopAssignmentRowsInput,
} from '../../src/core/contracts/planning.ts';
import { addSplices } from '../changes/addSplices.ts';
import { projectRequest, type RequestDefinition } from '../http/request.ts';
import { found, nextVersion } from '../Refusal.ts';
import { changedPlan } from './planRequests.ts';

/**
 * Rows carry their ids by position, so the order in the pattern below is part of the format. They
 * bring no EVS versions, so the version check is skipped for them.
 */
const BatchInput = PopAssignmentBatchInput.or(
  PopAssignmentRowsInput.transform(({ rows, ...batch }) => ({
    ...batch,
    expectedEvsVersions: undefined,
    assignments: rows.map(([sourceTubeId, evsId, cassetteId, positionId]) =>
      PopAssignmentInput.parse({ sourceTubeId, evsId, cassetteId, positionId }),
    ),
  })),
);

/** Adding splices to a POP's draft. Accepts both formats that the client sends. */
export const popAssignmentRequests: readonly RequestDefinition[] = [
  projectRequest(
    'POST /pop-splice-plans/:planId/assignments',
    // Enough for 2,048 splices.
    { adminOnly: true, once: true, maxBytes: 2 * 1024 * 1024 },
    (call) =>
      changedPlan(call, 'Pop', (plan) => {
        const { project, read, change } = call;
        const { assignments: places, expectedEvsVersions = [], ...batch } = read(BatchInput);
        // The result is unused: the call is there to refuse an outdated version before the plan is
        // changed.
        for (const { evsId, version } of expectedEvsVersions) {
          nextVersion(found(project.evs.get(evsId)).version, version);
        }
        for (const { source } of places) {
          if (source?.documentId) found(project.sourceDocuments.find(({ id }) => id === source.documentId));
        }
        addSplices(project, plan, change(), { ...batch, places });
      }),
  ),
];
