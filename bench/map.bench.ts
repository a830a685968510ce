import { compareTyping } from './phone/compareTyping.ts';
import { reportRatio } from './report.ts';
import { openTown } from './views/openTown.ts';

// From a key in the map's search until its letter is painted, as a ratio to a search on an empty page: among the objects of a
// whole town, without a network, on a phone that is six times slower than this machine.
const { page, close } = await openTown();
await page.getByRole('link', { name: 'Karte' }).tap();
const search = page.getByRole('searchbox', { name: 'Nach Nummer' });
const times = await compareTyping(search, ['Eichenallee 1', 'KVz 21', 'Ahornweg']);
await close();

reportRatio("key in the map's search, 862 objects", ...times, 4);
