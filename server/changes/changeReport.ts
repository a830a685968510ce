/*
 * Files error reports about objects and records how they were dealt with. A report holds the
 * proposed changes and doesn't apply them to the object. Filing and reviewing are both logged
 * under the reported object, so its history shows them together.
 */
import type { ErrorReportInput } from '../../src/core/contracts/editing.ts';
import type { ErrorReportUpdateInput } from '../../src/core/contracts/errorReports.ts';
import type { Change } from '../Change.ts';
import { nextVersion } from '../Refusal.ts';
import type { ErrorReportRecord } from '../records/corrections.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { RecordRef } from '../views/objectReference.ts';
import { logActivity } from './logActivity.ts';

export function fileReport(
  project: ProjectRecord,
  { kind, objectId }: RecordRef,
  change: Change,
  changes: ErrorReportInput,
): ErrorReportRecord {
  // The report takes over the id that logActivity returns, so the log entry and the report can be
  // matched without another field. The log has to be written first for that.
  const report: ErrorReportRecord = {
    id: logActivity(project, change, 'ERROR_REPORTED', kind, objectId, changes),
    kind,
    objectId,
    authorId: change.userId,
    createdAt: change.at,
    changes,
    version: 0,
    status: 'OPEN',
    statusNote: null,
  };
  project.errorReports.set(report.id, report);
  return report;
}

/** Each log entry contains the report's id, so that the history shows which reports have been dealt with. */
export function reviewReport(
  project: ProjectRecord,
  report: ErrorReportRecord,
  change: Change,
  { version, status, note }: ErrorReportUpdateInput,
  action: 'ERROR_REPORT_STATUS_CHANGED' | 'ERROR_REPORT_REVIEWED' = 'ERROR_REPORT_STATUS_CHANGED',
): void {
  report.version = nextVersion(report.version, version);
  report.status = status;
  report.statusNote = note || null;
  // The note appears in the log as reason, and only if there is one. On the report itself, an
  // empty note replaces the previous one with null.
  const changes = { reportId: report.id, status, ...(note && { reason: note }) };
  logActivity(project, change, action, report.kind, report.objectId, changes);
}
