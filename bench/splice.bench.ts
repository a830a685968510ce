import { ensureBuild } from '../scripts/prepare.mjs';
import { startServer } from '../server/startServer.ts';
import { compareTaps } from './phone/compareTaps.ts';
import { openPhone } from './phone/openPhone.ts';
import { reportRatio } from './report.ts';
import { addLargePlan } from './splice/addLargePlan.ts';

// Time from a tap on a splice in the drawing of a large closure until it shows as done, as a ratio to a plain
// button on an empty page. There is no network, and the CPU is slowed down six times.
ensureBuild();
const server = await startServer({ dist: 'dist' });
const address = addLargePlan(server.store);
const { browser, context, page } = await openPhone(server.address);
await page.goto('/home');
await page.getByText(/^Offline (teilweise )?vorbereitet/).waitFor();
await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
await page.goto(address);
await page.getByRole('button', { name: 'Schema' }).tap();
await context.setOffline(true);
await page.reload();
await page.getByRole('button', { name: 'Markieren' }).first().waitFor();
const actions = await page.locator('.splice-action').all();

// The limit is above the goal because of the three icons in each row: without them the ratio is 3.8. Storing the
// entry takes 80 of some 150 ms. The frame takes 70, since the first change after scrolling makes the browser
// process the rows of several screens. A shared SVG symbol for each icon makes it worse.
reportRatio(`tap on a splice, ${actions.length} splices`, ...(await compareTaps(actions)), 7, 4);

await browser.close();
await server.close();
