import { ApiError } from '../../core/api/ApiError.ts';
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
  const file = await serverClient.fetchNamedFile(path, name, { timeoutMs: LONG_REQUEST_TIMEOUT_MS });
  // A workbook is a ZIP file, which begins with "PK". Anything else is the page of a hotspot or gateway.
  if ((await file.slice(0, 2).text()) !== 'PK') throw new ApiError(0, 'NETWORK_ERROR', undefined, false);
  downloadFile(file, file.name);
}
