import { ensureBuild } from '../scripts/prepare.mjs';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { startServer } from '../server/startServer.ts';
import { idleMuffe, reportOf } from '../src/admin/report/reportFixtures.ts';
import { listBusyKvzs } from './listBusyKvzs.ts';
import { limitOf, report } from './report.ts';
import { openPhone } from './tick/openPhone.ts';
import { timePaint } from './views/timePaint.ts';

// From a tap on a tab of the period report until its cards are painted: 200 cabinets with a month's work, on a phone that is
// six times slower than this machine.
const samples = 40;

ensureBuild();
const server = await startServer({ dist: 'dist' });
const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
const { browser, context, page } = await openPhone(server.address, 'office');
// What the compiler wraps around named functions, and the page doesn't have.
await page.addInitScript('globalThis.__name = (named) => named');
await page.route('**/reports/period?*', (route) =>
  route.fulfill({ json: reportOf({ kvz: listBusyKvzs(200), muffen: [idleMuffe] }) }),
);
await page.goto(`/projects/${project.id}/period-report`);
const session = await context.newCDPSession(page);
const times: number[] = [];
await page.getByRole('tab').first().waitFor();
await session.send('Emulation.setCPUThrottlingRate', { rate: 6 });
for (let sample = 0; sample < samples; sample += 1) {
  for (const [tab, card] of [
    ['Muffen', '/muffen/'],
    ['KVz', '/kvz/'],
  ] as const) {
    const button = page.getByRole('tab', { name: tab });
    times.push(
      await timePaint(page, 'click', `:not([hidden]) > .period-cards a[href*="${card}"]`, () => button.tap()),
    );
    // Somebody looks at them, and the others follow meanwhile.
    await page.waitForTimeout(sample % 2 === 0 ? 1500 : 300);
  }
}
if (process.env.DETAILS) console.log(`  ${times.map(Math.round).join(' ')}`);
report('report: tab to cards in ms, 200 cabinets, 6 × slower', limitOf(times, 0.95), 250);

await browser.close();
await server.close();
