import { buildWithPage } from '../dev/buildWithPage.ts';
import { startServer } from '../server/startServer.ts';
import { compareTaps } from './phone/compareTaps.ts';
import { openPhone } from './phone/openPhone.ts';
import { reportRatio } from './report.ts';

// Time from a tap on a checklist item until the new value is painted, as a ratio to a plain button on an empty
// page. There is no network, the queue is long, and the CPU is slowed down six times.
const { folder: dist, remove } = await buildWithPage('bench/tick/index.html');
const server = await startServer({ dist });
const { browser, context, page } = await openPhone(server.address);
await page.goto('/home');
await page.getByText(/^Offline (teilweise )?vorbereitet/).waitFor();
await page.waitForFunction(() => navigator.serviceWorker.controller !== null);

await page.goto('/bench/tick/index.html');
await page.waitForFunction(() => 'fillQueue' in window);
const { projectId, objects, queued } = await page.evaluate(() => window.fillQueue('Auenviertel', 1000));
await context.setOffline(true);
await page.goto(`/projects/${projectId}/kvz`);
await page.getByRole('link', { name: 'KVz 20' }).tap();
await page.getByRole('link', { name: 'Checkliste' }).tap();
const box = page.getByRole('checkbox').first();
await box.waitFor();

reportRatio(
  `tap on a checklist item, ${objects} objects, ${queued} queued`,
  ...(await compareTaps([box])),
  3,
);

await browser.close();
await server.close();
remove();
