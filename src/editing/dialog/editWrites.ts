/*
 * Turns the input of the edit dialog into server writes: metadata changes, the preview and
 * application of a technical correction, error reports and their review. Apart from the preview,
 * which is declared repeatable, each write comes with a search that reads the record's edit info
 * to find out whether the write took effect. The paths all extend the one from `editPath`.
 */
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { holds, type PrepareSearch, searchChange, searchIn, searchNew } from '../../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type {
  EditResult,
  ErrorReportInput,
  ObjectEditInput,
  ReportReviewInput,
  TechnicalApplyInput,
  TechnicalPreviewInput,
} from '../../core/contracts/editing.ts';
import { asksForReason, type EditForm, listChanges } from './editForm.ts';
import { type EditedObject, editInfoQuery, editPath } from './editObject.ts';
import { planOwner, readHistory } from './readHistory.ts';
import { pick } from './technicalDefaults.ts';

export function writeMetadata(object: EditedObject, form: EditForm): ServerWrite {
  const changes = listChanges(form);
  // The write counts as done once the row holds the values that were sent. For a source
  // correction, `manual` must be set too, since equal values alone wouldn't prove that it was
  // recorded.
  const outcome = searchChange(
    editInfoQuery(object),
    ({ row, manual }) =>
      holds(pick(form.kind, row, Object.keys(changes)), changes) &&
      (manual !== null || !form.isSourceCorrection),
  );
  // The version is the one on which the input is based, not the latest one, so that the server can
  // refuse outdated input. The key `reason` is absent unless the form asks for one.
  const body = {
    version: form.version,
    changes,
    sourceCorrection: form.isSourceCorrection,
    ...(asksForReason(form) && { reason: form.reason.trim() }),
  };
  return serverWrite<ObjectEditInput>('PATCH', editPath(object), body, outcome);
}

export function previewCorrection(object: EditedObject, input: TechnicalPreviewInput): ServerWrite {
  const path = joinPaths(editPath(object), apiPath`/preview`);
  return serverWrite<TechnicalPreviewInput>('POST', path, input, 'repeatable', {
    versionOf: editPath(object),
  });
}

/** `opening` is the id under which the form has fetched the object. */
export function applyCorrection(
  object: EditedObject,
  opening: string | undefined,
  input: TechnicalPreviewInput,
  token: string,
): ServerWrite {
  const path = joinPaths(editPath(object), apiPath`/apply`);
  const body = { ...input, token, confirmed: true } as const;
  // The search gets the same `opening` as the form, so that it uses the query entry under which
  // the form has fetched the object.
  const search = searchCorrection(object, opening, input);
  return serverWrite<TechnicalApplyInput>('POST', path, body, search, { versionOf: editPath(object) });
}

/**
 * Finds a correction whose answer was lost. The object's history contains it, with the revision that it has
 * created. If the correction was a removal, the object no longer exists.
 */
function searchCorrection(
  object: EditedObject,
  opening: string | undefined,
  { changes, reason }: TechnicalPreviewInput,
): PrepareSearch {
  const prepare = searchIn(editInfoQuery(object, opening), (now, before): EditResult | undefined => {
    // An older correction may have the same reason, so entries that were known before the write
    // are excluded. The reason is compared exactly.
    const known = new Set(before.history.map(({ id }) => id));
    const entry = readHistory(object, now).find((one) => one.reason === reason && !known.has(one.id));
    return entry && { revisionId: entry.revisionId, row: planOwner(object, now) };
  });
  if (changes.delete !== true) return prepare;
  // After a removal, the search itself fails because the object is gone. Only the search is
  // wrapped: an error while preparing it still reaches the caller, and without a prepared search
  // there is nothing to run.
  return async (cache, write) => {
    const search = await prepare(cache, write);
    return search && (() => search().catch(takeAsRemoved));
  };
}

/**
 * Reads a 404 with its own code as a completed removal, with neither a revision nor a row to
 * return. Other errors are thrown again, so that a failed search isn't mistaken for a removal.
 */
function takeAsRemoved(error: unknown): EditResult {
  if (error instanceof ApiError && error.hasOwnCode && error.status === 404) return {};
  throw error;
}

export function writeReport(object: EditedObject, { values }: EditForm): ServerWrite {
  const text = (name: string) => String(values[name] ?? '').trim();
  const input = {
    field: text('field'),
    incorrect: text('incorrect'),
    suggested: text('suggested'),
    comment: text('comment'),
  };
  // The JSON texts are equal only if both objects have their keys in the same order, so reordering
  // `input` can make a saved report impossible to find.
  const search = searchNew(
    editInfoQuery(object),
    (info) => readHistory(object, info),
    ({ report }) => JSON.stringify(report) === JSON.stringify(input),
  );
  return serverWrite<ErrorReportInput>('POST', joinPaths(editPath(object), apiPath`/reports`), input, search);
}

export function reviewReport(object: EditedObject, reportId: string): ServerWrite {
  const path = joinPaths(editPath(object), apiPath`/reports/${reportId}/review`);
  // The report must be in the history and no longer open. A missing report doesn't count as
  // reviewed.
  const outcome = searchChange(editInfoQuery(object), (info) =>
    readHistory(object, info).some(({ id, isOpenReport }) => id === reportId && !isOpenReport),
  );
  return serverWrite<ReportReviewInput>('POST', path, { version: 0, note: '' }, outcome, { versionOf: path });
}
