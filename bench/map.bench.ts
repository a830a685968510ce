import { limitOf, report } from './report.ts';
import { openTown } from './views/openTown.ts';
import { timeTyping } from './views/timeTyping.ts';

// From a key in the map's search until its letter is painted: among the objects of a whole town, without a network, on a
// phone that is six times slower than this machine.
const { page, close } = await openTown();
await page.getByRole('link', { name: 'Karte' }).tap();
const search = page.getByRole('searchbox', { name: 'Nach Nummer' });
const times = await timeTyping(search, ['Eichenallee 1', 'KVz 21', 'Ahornweg']);
await close();

report("map's search: key to letter in ms, 862 objects, 6 × slower", limitOf(times, 0.95), 100);
