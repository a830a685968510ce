import { ensureBuild } from '../scripts/prepare.mjs';
import { startServer } from '../server/startServer.ts';
import { compareTaps } from './phone/compareTaps.ts';
import { openPhone } from './phone/openPhone.ts';
import { reportRatio } from './report.ts';
import { addLargePlan } from './splice/addLargePlan.ts';

// From a tap on a splice in the drawing of a large closure until it shows as done, as a ratio to a plain button on an empty
// page: without a network, on a phone that is six times slower than this machine.
//
// Of some 150 ms, 80 go by until the entry lies encrypted on the device, as with every tick, and 70 for the frame:
// the first change after a scroll makes the browser go through all that lies within some screens, with three icons a row.
// Without them it comes to 3.8; one shared symbol for each makes it slower.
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

reportRatio(`splice, ${actions.length} splices`, ...(await compareTaps(actions)), 7, 4);

await browser.close();
await server.close();
