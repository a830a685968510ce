import { z } from 'zod';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import { CloudJob } from '../../core/contracts/cloudStorage.ts';
import type { ReportUploadInput } from '../../core/contracts/periodReport.ts';
import { REPORT_TIME_ZONE } from '../../core/display/berlinDay.ts';
import type { Period } from './periodChoice.ts';

export type UploadOutcome =
  | { readonly type: 'stored'; readonly path: string }
  /** Why, in the service's own words, if it knows. */
  | { readonly type: 'failed'; readonly reason: string | null }
  | { readonly type: 'not configured' };

const Answer = z.object({ job: CloudJob.pick({ status: true, remotePath: true, lastError: true }) });

/** Has the server store the report in the company's cloud. It answers when that has ended. */
export async function uploadReport(projectId: string, { from, to }: Period): Promise<UploadOutcome> {
  const path = apiPath`/projects/${projectId}/reports/period/cloud-upload`;
  const input = { dateFrom: from, dateTo: to, tz: REPORT_TIME_ZONE };
  try {
    const { job } = Answer.parse(await sendWrite(serverWrite<ReportUploadInput>('POST', path, input)));
    return job.status === 'SUCCEEDED'
      ? { type: 'stored', path: job.remotePath }
      : { type: 'failed', reason: job.lastError };
  } catch (error) {
    const isUnconfigured = error instanceof ApiError && error.code === 'CLOUD_PROVIDER_NOT_CONFIGURED';
    if (isUnconfigured) return { type: 'not configured' };
    throw error;
  }
}
