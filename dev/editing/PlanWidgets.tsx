/*
 * Shows the small widgets around a plan, such as status, author, save errors, carry-over and
 * progress, each fed with fixed data. Only the carry-over confirmation can be changed, and its
 * tick and reason live in the state of this component. Several widgets appear more than once, so
 * that their different states can be compared side by side.
 */
import { useState } from 'react';
import { ApiError } from '../../src/core/api/ApiError.ts';
import { BackLink } from '../../src/editing/BackLink.tsx';
import { CarryOverConfirm } from '../../src/editing/CarryOverConfirm.tsx';
import { ChangedByLine } from '../../src/editing/ChangedByLine.tsx';
import { ConstructionStatusBadge } from '../../src/editing/ConstructionStatusBadge.tsx';
import { ExecutionOrigin } from '../../src/editing/ExecutionOrigin.tsx';
import { projectId } from '../../src/editing/editingFixtures.ts';
import { PlanState } from '../../src/editing/PlanState.tsx';
import { SaveStatus } from '../../src/editing/writing/SaveStatus.tsx';
import { ValidationAlert } from '../../src/editing/writing/ValidationAlert.tsx';

const worker = { id: projectId, name: 'Jana Vogt' };
/**
 * Fixed, so the input is the same on each load.
 */
const time = '2026-03-02T09:14:00Z';
/**
 * The counts agree with each other: 36 unchanged and 2 changed completed splices make the 38
 * completed before. Keep that sum when changing one of them.
 */
const comparison = {
  oldPlanId: projectId,
  unchanged: 40,
  changed: 2,
  removed: 1,
  added: 5,
  completedBefore: 38,
  unchangedCompleted: 36,
  changedCompleted: 2,
  identityKnown: true,
};
/**
 * An execution carried over from revision 2, with its reason and source. `as const` keeps
 * 'CARRIED' as a literal type, where a plain object would widen it to string.
 */
const progress = {
  completed: true,
  version: 1,
  completionSource: 'CARRIED',
  completedAt: time,
  updatedAt: time,
  updatedBy: worker,
  carryReason: 'Gleiche Faserpaare',
  carryConfirmedAt: time,
  carrySource: {
    assignmentId: projectId,
    planId: projectId,
    revision: 2,
    popId: null,
    muffeId: projectId,
    completedAt: time,
    completedBy: worker,
  },
} as const;

export function PlanWidgets() {
  // Starts ticked while the reason is still empty, so the confirmation is first seen in that
  // combination.
  const [isCarried, setIsCarried] = useState(true);
  const [reason, setReason] = useState('');
  return (
    <section className="panel">
      <BackLink to="?" />
      <p>
        {['NOT_STARTED', 'IN_PROGRESS', 'COMPLETED', 'COMPLETED_WITH_ISSUES', 'ARCHIVED'].map((status) => (
          <ConstructionStatusBadge key={status} value={status} />
        ))}
      </p>
      <ChangedByLine person={worker} date={time} />
      <ValidationAlert invalid />
      {[0, 409, 503].map((status) => (
        <SaveStatus
          key={status}
          mutation={{
            status: 'error',
            error: new ApiError(status, 'X'),
            variables: {},
            // Does nothing, so the three errors with status 0, 409 and 503 stay on the page even
            // if a widget tries again.
            mutate: () => undefined,
          }}
        />
      ))}
      <CarryOverConfirm
        comparison={comparison}
        checked={isCarried}
        onChange={setIsCarried}
        reason={reason}
        onReason={setReason}
      />
      <ExecutionOrigin progress={progress} pending={false} error={null} projectId={projectId} />
      <PlanState plan={{ completed: 12, required: 48, topologyFresh: true, planComplete: true }} />
      <PlanState plan={{ completed: 12, required: 48, topologyFresh: false, planComplete: false }} />
    </section>
  );
}
