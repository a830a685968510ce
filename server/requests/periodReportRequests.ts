/*
 * Answers requests for the work done in a period as JSON, as a workbook to download, and as an
 * upload of such a workbook to the company's cloud. Each handler first has the period checked by
 * `ReportPeriod` and then builds the report with `makePeriodReport`, so the three can't differ in
 * what they count. The two GET requests take the period from the query, the upload takes it from
 * its body.
 */
import { CLOUD_FOLDERS } from '../../src/core/display/cloudFolder.ts';
import { cloudJobView } from '../cloud/cloudJobView.ts';
import { nameProjectFolder } from '../cloud/nameProjectFolder.ts';
import { uploadToCloud } from '../cloud/uploadToCloud.ts';
import { FileAnswer } from '../http/FileAnswer.ts';
import { type ProjectCall, projectRequest, type RequestDefinition } from '../http/request.ts';
import { attachmentHeader, nameReport } from '../reports/nameReport.ts';
import { makePeriodReport } from '../reports/periodReport.ts';
import { ReportPeriod } from '../reports/ReportPeriod.ts';
import { writeReport } from '../reports/writeReport.ts';
import { companyOf } from './companyRequests.ts';
import { languageOf, workbookType } from './importRequests.ts';

/** Reports of the work done in a project during a period. */
export const periodReportRequests: readonly RequestDefinition[] = [
  projectRequest('GET /reports/period', { adminOnly: true }, (call) =>
    makePeriodReport(call.store, call.project, readPeriod(call)),
  ),

  projectRequest('GET /reports/period/export', { adminOnly: true }, async (call) => {
    const { fileName, bytes } = await makeWorkbook(call, readPeriod(call));
    // `no-store` matters because the same address gives another workbook as soon as more work is
    // done.
    return new FileAnswer(bytes, workbookType, {
      'Content-Disposition': attachmentHeader(fileName),
      'X-Content-Type-Options': 'nosniff',
      'Cache-Control': 'no-store',
    });
  }),

  projectRequest('POST /reports/period/cloud-upload', { adminOnly: true }, async (call) => {
    const { store, project } = call;
    const { fileName, bytes } = await makeWorkbook(call, call.read(ReportPeriod));
    // The order is that of the path in the cloud, from the outermost folder to the file.
    const place = [CLOUD_FOLDERS.reports, nameProjectFolder(store, project), fileName];
    const job = uploadToCloud(store, companyOf(call), call.change(), { kind: 'REPORT', place, bytes });
    return { job: cloudJobView(job, languageOf(call)) };
  }),
];

/**
 * A missing parameter reaches the schema as null. No default is filled in here, so the schema
 * alone decides what is refused.
 */
function readPeriod({ query }: ProjectCall): ReportPeriod {
  const [dateFrom, dateTo, tz] = [query.get('dateFrom'), query.get('dateTo'), query.get('tz')];
  return ReportPeriod.parse({ dateFrom, dateTo, tz });
}

/**
 * Download and upload share this function, so both get the same file name for the same project
 * name and period.
 */
async function makeWorkbook({ store, project }: ProjectCall, period: ReportPeriod) {
  const bytes = await writeReport(makePeriodReport(store, project, period));
  return { fileName: nameReport(project.name, period), bytes };
}
