import { openPlainPage } from './phone/openPlainPage.ts';
import { slowDown } from './phone/slowDown.ts';
import { timeTap } from './phone/timeTap.ts';
import { reportRatio } from './report.ts';
import { openTown } from './views/openTown.ts';
import { timeFrames } from './views/timeFrames.ts';

// Time from a tap on the topology's tile until the network of a whole town is drawn, after a start of the
// application, and the time between frames while a finger drags it. Both are ratios to an empty page, offline, with
// a CPU slowed down six times.
const openings = 20;
const drags = 10;

const { page, close } = await openTown();
const plain = await openPlainPage();
const opened: number[] = [];
const pressed: number[] = [];
for (let sample = 0; sample < openings; sample += 1) {
  await slowDown(page, false);
  await page.reload();
  const tile = page.getByRole('link', { name: 'Topologie' });
  await tile.waitFor();
  await slowDown(page);
  // Wait until the page is idle.
  await page.waitForTimeout(500);
  opened.push(await timeTap(tile, '[data-node]'));
  pressed.push(await timeTap(plain.button));
  if (sample < openings - 1) await page.goBack();
}

await page.waitForTimeout(1000);
const frames: number[] = [];
const plainFrames: number[] = [];
for (let drag = 0; drag < drags; drag += 1) {
  const direction = drag % 2 === 0 ? 1 : -1;
  frames.push(await timeFrames(page.locator('.topology-canvas'), [2 * direction, 5 * direction]));
  plainFrames.push(await timeFrames(plain.page.locator('body'), [2 * direction, 5 * direction]));
  await page.waitForTimeout(500);
}
await Promise.all([close(), plain.close()]);

reportRatio('open the topology, 862 objects', opened, pressed, 30);
reportRatio('time between frames while dragging the topology', frames, plainFrames, 1.5);
