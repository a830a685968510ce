import { apiPath } from '../../core/api/apiPath.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { ReportUploadInput } from '../../core/contracts/periodReport.ts';
import { REPORT_TIME_ZONE } from '../../core/display/berlinDay.ts';
import { searchCloudJob } from '../cloud/searchCloudJob.ts';
import type { Period } from './periodChoice.ts';

/** The write that stores the report in the company's cloud. The server answers when the upload has ended. */
export function uploadReport(projectId: string, { from, to }: Period) {
  const path = apiPath`/projects/${projectId}/reports/period/cloud-upload`;
  const input = { dateFrom: from, dateTo: to, tz: REPORT_TIME_ZONE };
  const outcome = searchCloudJob(({ kind }) => kind === 'REPORT');
  return serverWrite<ReportUploadInput>('POST', path, input, outcome, { timeoutMs: LONG_REQUEST_TIMEOUT_MS });
}
