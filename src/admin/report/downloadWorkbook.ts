/*
 * Fetches the workbook for a period and hands it to the device as a file. If the request fails,
 * the promise rejects before anything is downloaded, and the caller shows the error.
 */
import { apiPath } from '../../core/api/apiPath.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverClient } from '../../core/api/serverClient.ts';
import { REPORT_TIME_ZONE } from '../../core/display/berlinDay.ts';
import { downloadFile } from '../../core/platform/shareOrDownload.ts';
import { nameDays, type Period } from './periodChoice.ts';

/** Downloads the report as a workbook, which is always in German. */
export async function downloadWorkbook(projectId: string, period: Period): Promise<void> {
  const { from, to } = period;
  const path = apiPath`/projects/${projectId}/reports/period/export?dateFrom=${from}&dateTo=${to}&tz=${REPORT_TIME_ZONE}&lang=de`;
  const name = `Duderedi_Projekt_Arbeitsbericht_${nameDays(period)}.xlsx`;
  // An xlsx workbook is a ZIP archive, hence the expected type.
  const file = await serverClient.fetchNamedFile(path, 'ZIP', name, { timeoutMs: LONG_REQUEST_TIMEOUT_MS });
  downloadFile(file, file.name);
}
