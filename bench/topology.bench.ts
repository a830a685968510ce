import { limitOf, report } from './report.ts';
import { openTown } from './views/openTown.ts';
import { timeFrames } from './views/timeFrames.ts';
import { timePaint } from './views/timePaint.ts';

// From a tap on the topology's tile until the network is drawn, each time after a start of the application, and the frames
// while a finger moves the drawing: of a whole town, without a network, on a phone that is six times slower than this machine.
const openings = 20;
const drags = 10;
const card = '[data-node]';

const { page, session, setSlow, close } = await openTown();
const opened: number[] = [];
for (let sample = 0; sample < openings; sample += 1) {
  await setSlow(false);
  await page.reload();
  const tile = page.getByRole('link', { name: 'Topologie' });
  await tile.waitFor();
  await setSlow(true);
  // Until nothing else is under way.
  await page.waitForTimeout(1000);
  opened.push(await timePaint(page, 'click', card, () => tile.tap()));
  if (sample < openings - 1) await page.goBack();
}

await page.waitForTimeout(1000);
const frames: number[] = [];
for (let drag = 0; drag < drags; drag += 1) {
  const direction = drag % 2 === 0 ? 1 : -1;
  frames.push(...(await timeFrames(page, session, '.topology-canvas', [2 * direction, 5 * direction])));
  await page.waitForTimeout(500);
}
await close();

if (process.env.DETAILS) {
  console.log(`  openings: ${opened.map(Math.round).join(' ')}`);
  console.log(`  half of ${frames.length} frames within ${limitOf(frames, 0.5).toFixed(1)} ms`);
}
report('topology: tile to drawing in ms, 862 objects, 6 × slower', limitOf(opened, 0.95), 1000);
report('topology: frame to frame while dragging in ms', limitOf(frames, 0.95), 34);
