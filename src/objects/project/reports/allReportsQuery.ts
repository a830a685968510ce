import { apiPath, withQuery } from '../../../core/api/apiPath.ts';
import { queryKeys } from '../../../core/api/queryKeys.ts';
import { readAllQuery } from '../../../core/api/readQuery.ts';
import { ErrorReport, type ErrorReportStatus } from '../../../core/contracts/errorReports.ts';

/** All reports of a project, or only those in one state. */
export function allReportsQuery(projectId: string, status?: ErrorReportStatus) {
  return readAllQuery(
    queryKeys.errorReports(projectId, 'all', status ?? ''),
    withQuery(apiPath`/projects/${projectId}/error-reports`, { status }),
    ErrorReport,
  );
}
