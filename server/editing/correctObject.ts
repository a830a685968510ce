/*
 * Correcting fields and previewing the correction are one operation: correctObject returns a
 * function that performs the write on the project it is given and reports the difference. That
 * function reads the row, lets writeCorrection either change the object or create a draft, then
 * reads the object again to compare. A 409 refusal becomes a blocker in the preview instead of an
 * error. A correction that goes through is logged by tellCorrection.
 */
import {
  EditedRow,
  type EditResult,
  type FieldValues,
  type TechnicalPreview,
  type TechnicalPreviewInput,
} from '../../src/core/contracts/editing.ts';
import type { Change } from '../Change.ts';
import { createRevision } from '../changes/createRevision.ts';
import { keepSourceValues } from '../changes/keepSourceValues.ts';
import { logActivity } from '../changes/logActivity.ts';
import type { PreviewedWrite } from '../changes/previewOnCopy.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { RecordRef } from '../views/objectReference.ts';
import { planOwner } from '../views/planRef.ts';
import { compareRecords, pickFields } from './compareRecords.ts';
import type { EditedObject, EditedRecord } from './EditKind.ts';
import { withoutEntries } from './editObject.ts';
import { describeDependents } from './findDependents.ts';
import { openObject } from './openObject.ts';

/** Changes fields that other work depends on, either immediately or when a new draft of the plan is approved. */
export function correctObject(
  thing: RecordRef,
  change: Change,
  input: TechnicalPreviewInput,
): PreviewedWrite<Omit<TechnicalPreview, 'token'>, EditResult> {
  return (project) => {
    const object = found(openObject(project, thing));
    const row = object.read();
    // This runs outside attemptWrite, so a refusal thrown here ends the request instead of
    // becoming a blocker.
    nextVersion(row.version, input.version);
    // Described before the write, because a new draft or a changed object can alter what depends
    // on it.
    const dependencies = describeDependents(object.findDependents());
    const attempt = attemptWrite(() => writeCorrection(project, object, row, change, input));
    if ('blocker' in attempt) {
      // There is no corrected object to read after a refusal, so the preview lays the requested
      // values over the row. Requested fields that aren't technical are left out.
      const asked = { ...row, ...pickFields(input.changes, object.technical.fields) };
      const preview = { ...compareRecords(row, asked), changes: {}, dependencies, requiresRevision: false };
      return { preview: { ...preview, blockers: [attempt.blocker] }, blocker: attempt.blocker };
    }
    const { draft } = attempt;
    // An object that can't be opened after the write counts as an empty record, so `after` has no
    // fields.
    const corrected = openObject(project, thing)?.read() ?? {};
    // Changes can wait in the draft just created or, after a recheck, in the plan that was itself
    // corrected.
    const pending = draft?.pendingCorrection ?? EditedRow.parse(corrected).pendingChanges;
    const difference = pending
      ? { before: pending.before, after: pending.changes }
      : compareRecords(row, corrected);
    // For a correction that waits in a draft, writeCorrection stores the flag as
    // `isSourceCorrection` instead.
    if (input.sourceCorrection && !pending) keepSourceValues(project, thing.objectId, difference.before);
    tellCorrection(project, thing, change, { input, row, difference, draft });
    return {
      preview: {
        ...difference,
        changes: { pendingBefore: pending?.before },
        dependencies,
        requiresRevision: draft !== undefined,
        blockers: [],
      },
      result: draft ? { revisionId: draft.id, row: planOwner(draft) } : {},
    };
  };
}

/**
 * A 409 refusal blocks the correction and is shown in its preview. Any other error means that the request is
 * invalid.
 */
function attemptWrite(
  write: () => PlanRecord | undefined,
): { readonly blocker: string } | { readonly draft: PlanRecord | undefined } {
  try {
    return { draft: write() };
  } catch (error) {
    // For example, PLAN_NOT_ACTIVE (409) becomes a blocker, while VALIDATION_ERROR (400) is thrown
    // on.
    if (error instanceof Refusal && error.status === 409) return { blocker: error.code };
    throw error;
  }
}

/** Returns the draft whose approval applies the correction, or undefined if it was applied immediately. */
function writeCorrection(
  project: ProjectRecord,
  { technical, findRevision }: EditedObject,
  row: EditedRecord,
  change: Change,
  { version, changes, sourceCorrection }: TechnicalPreviewInput,
): PlanRecord | undefined {
  // The row supplies the technical fields that the request leaves out, then the request's changes
  // override them. The version is the caller's, not the row's.
  const values = { ...pickFields(row, technical.fields), ...changes, version };
  const needed = findRevision(values);
  if (needed === undefined) {
    withoutEntries(project, () => technical.write(change, values));
    return undefined;
  }
  const { plan, correction } = needed;
  // A null correction stays null. tellCorrection relies on this to tell a plain new revision from
  // a pending correction.
  const pendingCorrection = correction && { ...correction, isSourceCorrection: sourceCorrection };
  return createRevision(project, change, plan, { pendingCorrection });
}

interface Told {
  readonly input: TechnicalPreviewInput;
  readonly row: EditedRecord;
  readonly difference: { readonly before: FieldValues; readonly after: FieldValues };
  readonly draft: PlanRecord | undefined;
}

function tellCorrection(
  project: ProjectRecord,
  { kind, objectId }: RecordRef,
  change: Change,
  { input: { reason, sourceCorrection }, row, difference: { before, after }, draft }: Told,
): void {
  const isNewRevision = draft !== undefined && draft.pendingCorrection === null;
  const action = isNewRevision ? 'TECHNICAL_REVISION_CREATED' : 'TECHNICAL_CORRECTION';
  const changes = {
    reason,
    ...(sourceCorrection && { sourceCorrection }),
    revisionId: draft?.id,
    // With `planId`, the history finds the plan of a splice even after the splice was removed.
    before: { ...pickFields(row, ['planId']), ...before },
    after,
  };
  logActivity(project, change, action, kind, objectId, changes);
}
