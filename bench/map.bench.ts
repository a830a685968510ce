import { compareTyping } from './phone/compareTyping.ts';
import { reportRatio } from './report.ts';
import { openTown } from './views/openTown.ts';

// Time from a key press in the map's search until the letter is painted, as a ratio to a search on an empty page.
// The map shows a whole town, without a network and with a CPU slowed down six times.
const { page, close } = await openTown();
await page.getByRole('link', { name: 'Karte' }).tap();
const search = page.getByRole('searchbox', { name: 'Nach Nummer' });
const times = await compareTyping(search, ['Eichenallee 1', 'KVz 21', 'Ahornweg']);
await close();

reportRatio("key press in the map's search, 862 objects", ...times, 4);
