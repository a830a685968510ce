/*
 * Lets users file reports about wrong data and lets administrators review them. Filing first makes
 * sure that the object in the path can be found, then stores the report through fileReport. Both
 * review routes end in reviewReport: one takes the new status from the body, the other sets it to
 * done. All answers are built by reportView, which adds the object's reference and the author's
 * name to the stored report.
 */
import { ErrorReportInput, ReportReviewInput } from '../../src/core/contracts/editing.ts';
import { ENTITY_KINDS } from '../../src/core/contracts/enumerations.ts';
import { type ErrorReport, ErrorReportUpdateInput } from '../../src/core/contracts/errorReports.ts';
import { fileReport, reviewReport } from '../changes/changeReport.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import type { ErrorReportRecord } from '../records/corrections.ts';
import { findShownRecord, objectReference, type RecordRef } from '../views/objectReference.ts';
import { userRef } from '../views/people.ts';
import { pageOfViews } from '../views/takePage.ts';

/** Error reports by users, and their review. */
export const reportRequests = [
  projectRequest('GET /error-reports', {}, (call) => {
    const { project, query } = call;
    // The newest reports come first. Spreading makes a copy, so reversing doesn't affect the
    // project.
    const reports = [...project.errorReports.values()].reverse();
    const status = query.get('status');
    const page = pageOfViews(
      query,
      reports.filter((report) => status === null || report.status === status),
      (report) => reportView(call, report),
    );
    // This counts before the status filter and paging, so a list of rejected reports still tells
    // how many are open.
    return { ...page, open: reports.filter((report) => report.status === 'OPEN').length };
  }),

  projectRequest('PATCH /error-reports/:reportId', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    // The body is read before the report is looked up, so an invalid body is refused even if the
    // report is unknown.
    const input = read(ErrorReportUpdateInput);
    reviewReport(project, findReport(call), change(), input);
    return reportView(call, findReport(call));
  }),

  projectRequest('POST /edit/:kind/:objectId/reports', {}, (call) => {
    const { project, read, change } = call;
    const input = read(ErrorReportInput);
    return reportView(call, fileReport(project, findThing(call), change(), input));
  }),

  /** Marks a report as done. Nothing else can be changed here. */
  projectRequest('POST /edit/:kind/:objectId/reports/:reportId/review', { adminOnly: true }, (call) => {
    const { project, read, change } = call;
    const { version, note } = read(ReportReviewInput);
    const report = findReport(call);
    // The report id would be enough to find the report, but a path that names a different object
    // must not work.
    if (report.objectId !== findThing(call).objectId) throw new Refusal(404, 'NOT_FOUND');
    // The status is fixed here, and the last argument gives the activity its own name.
    reviewReport(project, report, change(), { version, note, status: 'DONE' }, 'ERROR_REPORT_REVIEWED');
    return reportView(call, report);
  }),
];

function findReport({ project, param }: ProjectCall): ErrorReportRecord {
  return found(project.errorReports.get(param('reportId')));
}

/**
 * Turns the path into a reference to an existing object. The kind must be a known one, and an id
 * of another kind isn't found: a Kvz id below Muffe gives 404.
 */
function findThing({ project, param }: ProjectCall): RecordRef {
  const kind = found(ENTITY_KINDS.find((known) => known === param('kind')));
  const thing = { kind, objectId: param('objectId') };
  // The record itself isn't needed. The call is there to refuse objects that can't be found.
  found(findShownRecord(project, thing));
  return thing;
}

/**
 * The kind is sent as entityType. The report can serve as the reference to its object, because it
 * holds the kind and objectId itself.
 */
function reportView({ store, project }: ProjectCall, report: ErrorReportRecord): ErrorReport {
  const { id, version, status, statusNote, kind, authorId, createdAt, changes } = report;
  return {
    ...{ id, version, status, statusNote, createdAt, changes },
    entityType: kind,
    object: objectReference(project, report),
    authorName: userRef(store, authorId).name,
  };
}
