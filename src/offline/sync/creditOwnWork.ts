import { apiPath } from '../../core/api/apiPath.ts';
import { findStoredValues } from '../packages/findStoredValues.ts';
import { readPackage } from '../packages/readPackage.ts';
import { mayBeKnown } from '../queue/classifyOperation.ts';
import type { Answered } from './createDeliveryRecorder.ts';
import type { RunRequests } from './createRunRequests.ts';
import type { RunProgress } from './runProgress.ts';

/**
 * "ALREADY_SATISFIED" normally means that another user has set the same values. If this user was the last to change
 * the record, an earlier attempt was applied and only its answer lost. It did increment the version, so the
 * resolution is removed.
 */
export async function creditOwnWork(
  requests: RunRequests,
  run: RunProgress,
  answers: readonly Answered[],
): Promise<readonly Answered[]> {
  const doubtful = answers.filter(
    ({ operation, outcome }) =>
      mayBeKnown(operation) &&
      outcome.type === 'CONFIRMED' &&
      outcome.result.resolution === 'ALREADY_SATISFIED',
  );
  const [first] = doubtful;
  if (!first) return answers;
  const { projectId } = first.operation.wire;
  const objectIds = doubtful.map(({ operation: { wire, splice } }) => splice?.objectId ?? wire.objectId);
  const path = apiPath`/projects/${projectId}/offline/package?ids=${[...new Set(objectIds)].join()}`;
  // Optional: a failure must not lose the answers received. At worst, the user gets an avoidable conflict.
  const present = await requests
    .ask(run, path)
    .then((answer) => readPackage(projectId, answer))
    .catch(() => undefined);
  return answers.map((answer) => {
    const { operation, outcome } = answer;
    if (!present || !doubtful.includes(answer) || outcome.type !== 'CONFIRMED') return answer;
    const { resolution, ...result } = outcome.result;
    const isOwn = findStoredValues(present, operation.wire)?.updatedById === operation.wire.userId;
    return isOwn ? { operation, outcome: { type: 'CONFIRMED', result } } : answer;
  });
}
