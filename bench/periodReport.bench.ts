import { ensureBuild } from '../scripts/prepare.mjs';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { startServer } from '../server/startServer.ts';
import { idleMuffe, reportOf } from '../src/admin/report/reportFixtures.ts';
import { listBusyKvzs } from './listBusyKvzs.ts';
import { openPhone } from './phone/openPhone.ts';
import { openPlainPage } from './phone/openPlainPage.ts';
import { slowDown } from './phone/slowDown.ts';
import { timeTap } from './phone/timeTap.ts';
import { reportRatio } from './report.ts';

// Time from a tap on a tab of the period report until its cards are painted, as a ratio to a plain button on an
// empty page. The report contains a month's work at 200 cabinets, and the CPU is slowed down six times.
const samples = 20;

ensureBuild();
const server = await startServer({ dist: 'dist' });
const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
const { browser, page } = await openPhone(server.address, 'office');
await page.route('**/reports/period?*', (route) =>
  route.fulfill({ json: reportOf({ kvz: listBusyKvzs(200), muffen: [idleMuffe] }) }),
);
await page.goto(`/projects/${project.id}/period-report`);
await page.getByRole('tab').first().waitFor();
await slowDown(page);
const { button, close } = await openPlainPage();
const tabs: number[] = [];
const plain: number[] = [];
for (let sample = 0; sample < samples; sample += 1) {
  for (const [tab, card] of [
    ['Muffen', '/muffen/'],
    ['KVz', '/kvz/'],
  ] as const) {
    const cards = `:not([hidden]) > .period-cards a[href*="${card}"]`;
    tabs.push(await timeTap(page.getByRole('tab', { name: tab }), cards));
    // In every second sample the user reads for a moment, during which the remaining cards are rendered.
    await page.waitForTimeout(sample % 2 === 0 ? 1000 : 0);
    plain.push(await timeTap(button));
  }
}
reportRatio('tap on a tab of the period report, 200 cabinets', tabs, plain, 8);

await close();
await browser.close();
await server.close();
