import { startSite } from '../fixtures.ts';
import { checkSimulation } from './checkSimulation.ts';
import { expect, test } from './crewTest.ts';
import { simulate } from './simulate.ts';

// With odd seeds the device always learns what became of its work, so it must never conflict with its own writes.
// `npm run simulate` tries many more seeds.
const { SEEDS, STEPS = '60' } = process.env;
const seeds = SEEDS ? SEEDS.split(',') : ['1', '2', '4', 'new'];
const length = Number(STEPS);

test.use({ trace: 'off' });

for (const chosen of seeds) {
  test(`random work survives random failures, seed ${chosen}`, { tag: '@offline' }, async ({
    browser,
    pages,
  }) => {
    const seed = chosen === 'new' ? Math.floor(Math.random() * 1e6) : Number(chosen);
    test.setTimeout(60_000 + length * 1000);
    const server = await startSite(pages);
    const world = await simulate({ seed, length, isGentle: seed % 2 === 1, server, browser });
    const problems = await checkSimulation(world);
    const steps = problems.length > 0 ? world.steps : [`${length} steps`];
    console.log([`Seed ${seed}:`, ...steps].join('\n  '));
    expect(problems).toEqual([]);
    for (const { crew } of world.sites) await crew.context.close();
    await server.close();
  });
}
