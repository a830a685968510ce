/*
 * Follows two error reports from filing to review on a site of its own, with an employee who files
 * and an administrator who reviews. Counts are compared with those read before filing, so the test
 * doesn't depend on how many reports the demo data has. The first report goes through a table of
 * refused and accepted steps, the second through the short review route.
 */
import { expect, it, onTestFinished } from 'vitest';
import { ErrorReport, ErrorReportPage } from '../../src/core/contracts/errorReports.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { startDemoSite } from '../startDemoSite.ts';

it('accepts error reports from everybody, but their review only from administrators', async () => {
  const { server, project, signIn } = await startDemoSite();
  // Registered before the first assertion, so the server is closed even if one fails.
  onTestFinished(() => server.close());
  const [office, crew] = [await signIn('office'), await signIn('crew1')];
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const read = async (query = '') =>
    ErrorReportPage.parse((await crew('GET', `/error-reports?page=1${query}`)).body);
  const { total, open } = await read();

  const changes = { field: 'address', incorrect: 'Nord', suggested: 'Süd', comment: '' };
  const filed = await crew('POST', `/edit/Kvz/${kvz.id}/reports`, changes);
  const { id } = ErrorReport.parse(filed.body);
  // The activity entry has the id of the report itself, whereas the entry for a review refers to
  // it in its changes.
  const [entry] = project.activity.slice(-1);
  expect([entry?.id, entry?.action]).toEqual([id, 'ERROR_REPORTED']);
  const listed = await read('&status=OPEN');
  expect(listed).toMatchObject({ open: open + 1, total: open + 1 });
  // The newest report comes first, so the one just filed is at index 0.
  expect(listed.items[0]).toMatchObject({ id, changes, version: 0, object: { kind: 'Kvz', id: kvz.id } });
  expect((await read()).total).toBe(total + 1);

  const review = { version: 0, status: 'REVIEWING', note: '' };
  const shortReview = { version: 0, note: '' };
  // The order matters, since the steps work on the same report. The four refusals leave it at
  // version 0, so the review with version 0 is accepted and raises it to 1. The same version is
  // then stale and gets 409, and the last step succeeds with version 1.
  const steps: [send: typeof crew, method: string, path: string, body: object, status: number][] = [
    [crew, 'POST', `/edit/Muffe/${kvz.id}/reports`, changes, 404],
    [crew, 'PATCH', `/error-reports/${id}`, review, 403],
    [crew, 'POST', `/edit/Kvz/${kvz.id}/reports/${id}/review`, shortReview, 403],
    [office, 'PATCH', `/error-reports/${id}`, { ...review, status: 'DONE', note: ' ab ' }, 400],
    [office, 'PATCH', `/error-reports/${id}`, review, 200],
    [office, 'POST', `/edit/Kvz/${kvz.id}/reports/${id}/review`, shortReview, 409],
    [office, 'PATCH', `/error-reports/${id}`, { version: 1, status: 'REJECTED', note: 'Steht richtig' }, 200],
  ];
  for (const [send, method, path, body, status] of steps) {
    // The label tells which step failed, since all of them share this assertion.
    expect((await send(method, path, body)).status, `${method} ${path}`).toBe(status);
  }
  expect((await read()).items[0]).toMatchObject({ id, status: 'REJECTED', statusNote: 'Steht richtig' });

  const { id: second } = (await crew('POST', `/edit/Kvz/${kvz.id}/reports`, changes)).body;
  // The short review sends no status, yet the report must be done afterwards.
  await office('POST', `/edit/Kvz/${kvz.id}/reports/${second}/review`, shortReview);
  expect((await read()).items[0]).toMatchObject({ id: second, status: 'DONE' });
  expect(project.activity.slice(-1)).toMatchObject([
    { action: 'ERROR_REPORT_REVIEWED', changes: { reportId: second } },
  ]);
});
