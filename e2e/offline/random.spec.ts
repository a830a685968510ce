import { startServer } from '../../server/startServer.ts';
import { checkSimulation } from './checkSimulation.ts';
import { expect, test } from './crewTest.ts';
import { simulate } from './simulate.ts';

const seeds = process.env.SEEDS ? process.env.SEEDS.split(',').map(Number) : [1, 2, 3, Date.now() % 1e6];

const SECOND = 1000;
test.use({ trace: 'off' });

for (const seed of seeds) {
  test(`random work and random faults, seed ${seed}`, async ({ browser, pages }) => {
    const length = Number(process.env.LENGTH ?? 100);
    test.setTimeout(60_000 + length * SECOND);
    const server = await startServer({ forTests: true, dist: pages });
    const world = await simulate({ seed, length, isGentle: seed % 2 === 1, server, browser });
    console.log(
      JSON.stringify(
        Object.entries((globalThis as any).T).map(([n, [t, c]]: any) => `${n} ${Math.round(t)}/${c}`),
      ),
      performance.now(),
    );
    const t1 = performance.now();
    const problems = await checkSimulation(world);
    console.log('check', performance.now() - t1);
    if (problems.length > 0) console.log([`Seed ${seed}`, ...world.steps].join('\n'));
    const entered = world.sites.reduce((sum, { crew }) => sum + crew.entered.size, 0);
    console.log(`seed ${seed}: ${world.steps.length} steps, ${entered} operations`);
    expect(problems).toEqual([]);
    await server.close();
  });
}
