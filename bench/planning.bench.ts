import { ensureBuild } from '../scripts/prepare.mjs';
import { startServer } from '../server/startServer.ts';
import { compareTaps } from './phone/compareTaps.ts';
import { openPhone } from './phone/openPhone.ts';
import { addLongTrunk } from './planning/addLongTrunk.ts';
import { reportRatio } from './report.ts';

// Time from a tap on an HK-Bd until its checkbox is painted, as a ratio to a plain button on an empty page. The
// trunk has 512 tubes, half of which are spliced, and the CPU is slowed down six times.
ensureBuild();
const server = await startServer({ dist: 'dist' });
const address = addLongTrunk(server.store);
const { browser, page } = await openPhone(server.address, 'office');
await page.goto('/home');
await page.getByText(/^Offline (teilweise )?vorbereitet/).waitFor({ timeout: 180_000 });
await page.goto(address);
await page.getByRole('button', { name: 'KVz 1 ·' }).tap();
await page.getByLabel('Hauptkabel').selectOption({ index: 1 });
const free = page.locator('.check-cell input:enabled');
await free.first().waitFor();
const tubes = await page.locator('.check-cell').count();
// No more tubes than the cabinet can take.
const boxes = (await free.all()).slice(0, 8);

reportRatio(`tap on an HK-Bd, trunk of ${tubes} tubes`, ...(await compareTaps(boxes)), 4);

await browser.close();
await server.close();
