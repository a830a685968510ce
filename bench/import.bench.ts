import { ensureBuild } from '../scripts/prepare.mjs';
import { startServer } from '../server/startServer.ts';
import { addFaultyImport, addLargeImport } from './import/largeImports.ts';
import { limitOf, report } from './report.ts';
import { openPhone } from './tick/openPhone.ts';
import { timeTyping } from './views/timeTyping.ts';

// From a key in a search of an import until its letter is painted, on a phone that is six times slower than this machine:
// among the 300 cables of a preview, and among the 5,000 issues of a faulty workbook.
const words = ['VK 21', 'Erlenweg 1', 'KVz 117', 'VK 203 Erlenweg', '24', 'PoP-01', '12x7 gelb'];
const issueWords = ['S-1204', 'Adresse fehlt', 'muffe:Y-17', 'SchachtId', 'reference not'];

ensureBuild();
const server = await startServer({ dist: 'dist' });
const address = addLargeImport(server.store);
const faultyAddress = addFaultyImport(server.store);
const { browser, context, page } = await openPhone(server.address, 'office');
// What the compiler wraps around named functions, and the page doesn't have.
await page.addInitScript('globalThis.__name = (named) => named');
await page.goto('/home');
await page.getByText(/^Offline (teilweise )?vorbereitet/).waitFor({ timeout: 180_000 });
await page.goto(address);
await page.getByRole('button', { name: 'Vorschau' }).tap();
await page.getByRole('tab', { name: 'Kabel' }).tap();
await page.getByText('VK 1 Erlenweg').waitFor();
const session = await context.newCDPSession(page);
await session.send('Emulation.setCPUThrottlingRate', { rate: 6 });

const times = await timeTyping(page.getByRole('searchbox'), words);
report("preview's search: key to letter in ms, 300 cables, 6 × slower", limitOf(times, 0.95), 100);

await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
await page.goto(faultyAddress);
await page.getByText('Technische Diagnose').tap();
const search = page.getByLabel('Fehler oder Objekt suchen');
await page.getByRole('button', { name: 'Zeile öffnen' }).first().waitFor();
await session.send('Emulation.setCPUThrottlingRate', { rate: 6 });
const issueTimes = await timeTyping(search, issueWords);
report("issues' search: key to letter in ms, 5,000 issues, 6 × slower", limitOf(issueTimes, 0.95), 100);

await browser.close();
await server.close();
