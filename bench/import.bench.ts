import { ensureBuild } from '../scripts/prepare.mjs';
import { startServer } from '../server/startServer.ts';
import { addFaultyImport, addLargeImport } from './import/largeImports.ts';
import { compareTyping } from './phone/compareTyping.ts';
import { openPhone } from './phone/openPhone.ts';
import { slowDown } from './phone/slowDown.ts';
import { reportRatio } from './report.ts';

// Time from a key press in a search of an import until the letter is painted, as a ratio to a search on an empty
// page. Searches the 300 cables of a preview and the 5,000 issues of a faulty workbook, with a CPU slowed down six
// times.
const words = ['VK 21', 'Erlenweg 1', 'KVz 117', 'VK 203 Erlenweg', '24', 'PoP-01', '12x7 gelb'];
const issueWords = ['S-1204', 'Adresse fehlt', 'muffe:Y-17', 'SchachtId', 'reference not'];

ensureBuild();
const server = await startServer({ dist: 'dist' });
const address = addLargeImport(server.store);
const faultyAddress = addFaultyImport(server.store);
const { browser, page } = await openPhone(server.address, 'office');
await page.goto('/home');
await page.getByText(/^Offline (teilweise )?vorbereitet/).waitFor({ timeout: 180_000 });
await page.goto(address);
await page.getByRole('button', { name: 'Vorschau' }).tap();
await page.getByRole('tab', { name: 'Kabel' }).tap();
await page.getByText('VK 1 Erlenweg').waitFor();
const times = await compareTyping(page.getByRole('searchbox'), words);
reportRatio('key press in the search of a preview, 300 cables', ...times, 4);

await slowDown(page, false);
await page.goto(faultyAddress);
await page.getByText('Technische Diagnose').tap();
const search = page.getByLabel('Fehler oder Objekt suchen');
await page.getByRole('button', { name: 'Zeile öffnen' }).first().waitFor();
const issueTimes = await compareTyping(search, issueWords);
reportRatio('key press in the search of issues, 5,000 issues', ...issueTimes, 4);

await browser.close();
await server.close();
