/*
 * Exercises the period report from its JSON form through the workbook download to the cloud
 * upload, against one demo site that starts once and is shared. Only the midnight test builds a
 * store of its own, because it needs a fixed clock. The last test renames the project and a KVz
 * and then disables the company's cloud, so it has to stay at the end: the first test still
 * expects the original project name.
 */
import readExcelFile from 'read-excel-file/node';
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { CloudJob } from '../../src/core/contracts/cloudStorage.ts';
import { PeriodReport } from '../../src/core/contracts/periodReport.ts';
import { addDays, formatBerlinDate, REPORT_TIME_ZONE } from '../../src/core/display/berlinDay.ts';
import { makeDemoRecords } from '../demo/makeDemoRecords.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { makePeriodReport } from '../reports/periodReport.ts';
import { ReportPeriod } from '../reports/ReportPeriod.ts';
import { Store } from '../Store.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let demo: DemoSite;
let send: Send;
beforeAll(async () => {
  demo = await startDemoSite();
  send = await demo.signIn('office');
});
afterAll(() => demo.server.close());

/**
 * The day is Berlin's, whatever the time zone of the machine, because periods are only accepted in
 * that zone.
 */
const today = formatBerlinDate(Date.now());
/**
 * One argument gives a period of a single day. An empty string isn't replaced by the default, so
 * `period(today, '')` really sends an empty end date.
 */
const period = (dateFrom: string, dateTo = dateFrom) =>
  `dateFrom=${dateFrom}&dateTo=${dateTo}&tz=Europe%2FBerlin`;

it('reports work of the demo company for today, and none for yesterday', async () => {
  const report = PeriodReport.parse((await send('GET', `/reports/period?${period(today)}`)).body);
  expect(report).toMatchObject({
    projectName: 'Auenviertel',
    kvz: [{ remainingWork: { isFullyCompleted: true } }],
    muffen: [{ remainingWork: { remainingChecklistItems: ['CABLE', 'CASSETTES_CHOICE'] } }],
    pops: [{ completedWorkOnly: { splicesCompletedInPeriod: 1 } }],
  });
  const yesterday = await send('GET', `/reports/period?${period(addDays(today, -1))}`);
  expect(yesterday.body).toMatchObject({ kvz: [], muffen: [], pops: [] });
});

it('reports that work for the new day if the demo company is created right after midnight', () => {
  // This is 00:00:10 on 10 July in Berlin, where summer time is two hours ahead of UTC, while the
  // UTC date is still 9 July. A report that counted by UTC days would put the work into the wrong
  // row below.
  const midnight = new Date('2026-07-09T22:00:10.000Z');
  // Only `Date` is replaced, so real timers keep running. The clock is restored even if an
  // expectation fails.
  vi.useFakeTimers({ now: midnight, toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const store = new Store(undefined, (files) => makeDemoRecords('', files));
  const site = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
  const countOn = (day: string) => {
    const days = ReportPeriod.parse({ dateFrom: day, dateTo: day, tz: REPORT_TIME_ZONE });
    const { kvz, muffen, pops } = makePeriodReport(store, site, days);
    return [kvz.length, muffen.length, pops.length];
  };
  expect(['2026-07-09', '2026-07-10'].map(countOn)).toEqual([
    [0, 0, 0],
    [1, 1, 1],
  ]);
});

// In order: no end, a day that doesn't exist, a month and day without leading zeros, an end before
// the start, and a time zone other than Berlin's.
it.each([
  period(today, ''),
  period('2026-02-30'),
  period('2026-3-1'),
  period('2026-03-02', '2026-03-01'),
  'dateFrom=2026-03-01&dateTo=2026-03-01&tz=UTC',
])('refuses the period %s', async (query) => {
  for (const path of ['/reports/period', '/reports/period/export']) {
    const { status, body } = await send('GET', `${path}?${query}`);
    expect([status, body.code]).toEqual([400, 'VALIDATION_ERROR']);
  }
  // The upload reads its period from the body rather than the query, so the same values are sent
  // again as JSON members.
  const upload = await send(
    'POST',
    '/reports/period/cloud-upload',
    Object.fromEntries(new URLSearchParams(query)),
  );
  expect([upload.status, upload.body.code]).toEqual([400, 'VALIDATION_ERROR']);
});

it('exports a workbook that contains only texts, and uploads the same one to the company’s cloud', async () => {
  const { project, server } = demo;
  const company = found(server.store.records.companies.get(project.companyId));
  // The slash and both quotes must each become an underscore, which gives `.._Süd _1_`. In the
  // file name the separator follows, hence the two underscores before `Arbeitsbericht`.
  project.name = '../Süd "1"';
  // A spreadsheet would calculate this if it were stored as a formula. The cell has to come back
  // as the text `=1+1`.
  findDemoRecord(project.kvz, 'number', 'KVz 50').number = '=1+1';

  const download = await send('GET', `/reports/period/export?${period(today)}&lang=de`);
  const fileName = `Duderedi_.._Süd _1__Arbeitsbericht_${today}.xlsx`;
  // The plain name has an underscore for the umlaut, and the extended one carries the full name as
  // percent-encoded UTF-8.
  expect(download.headers.get('Content-Disposition')).toBe(
    `attachment; filename="${fileName.replace('ü', '_')}"; filename*=UTF-8''${encodeURIComponent(fileName)}`,
  );
  const sheets = await readExcelFile(download.body);
  // Each sheet has its heading row and one object, so the object is at index 1.
  expect(sheets.map(({ sheet, data }) => [sheet, data.length])).toEqual([
    ['KVz', 2],
    ['Muffen', 2],
    ['PoP', 2],
  ]);
  expect(sheets[0]?.data[1]).toEqual([
    '=1+1',
    'Gartenstraße 50',
    'Abgeschlossen',
    expect.stringContaining('Kassetten: 4 / 4\n'),
    'Keine Restarbeiten / Abgeschlossen',
    expect.stringMatching(/^\d\d\.\d\d\.\d\d, \d\d:\d\d$/),
  ]);

  const upload = () =>
    send('POST', '/reports/period/cloud-upload', { dateFrom: today, dateTo: today, tz: 'Europe/Berlin' });
  const job = CloudJob.parse((await upload()).body.job);
  expect(job).toMatchObject({ kind: 'REPORT', status: 'SUCCEEDED' });
  // The first folder is left out of the comparison. The project's folder is cleaned in the same
  // way as its name within the file name.
  expect(job.remotePath.split('/').slice(1)).toEqual(['Отчёты', '.._Süd _1_', fileName]);
  const stored = found(server.store.cloudFiles.read(company.id, job.remotePath));
  expect(await readExcelFile(stored)).toEqual(sheets);

  // The setting is read anew for each upload, so the next one is refused instead of creating a
  // job.
  company.cloud.settings = { ...company.cloud.settings, enabled: false };
  const refused = await upload();
  expect([refused.status, refused.body.code]).toEqual([409, 'CLOUD_PROVIDER_NOT_CONFIGURED']);
});
