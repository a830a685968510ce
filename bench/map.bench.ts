import { limitOf, report } from './report.ts';
import { openTown } from './views/openTown.ts';
import { timePaint } from './views/timePaint.ts';

// From a key in the map's search until its letter is painted: among the objects of a whole town, without a network, on a
// phone that is six times slower than this machine.
const words = ['Eichenallee 1', 'KVz 21', 'Ahornweg'];
const pauseBetweenKeys = 120;

const { page, close } = await openTown();
await page.getByRole('link', { name: 'Karte' }).tap();
const search = page.getByRole('searchbox', { name: 'Nach Nummer' });
const times: number[] = [];
for (const word of words) {
  await search.fill('');
  await search.focus();
  for (const letter of word) {
    times.push(await timePaint(page, 'keydown', 'input[type=search]', () => page.keyboard.press(letter)));
    await page.waitForTimeout(pauseBetweenKeys);
  }
}
await close();

if (process.env.DETAILS) console.log(`  ${times.map(Math.round).join(' ')}`);
report("map's search: key to letter in ms, 862 objects, 6 × slower", limitOf(times, 0.95), 100);
