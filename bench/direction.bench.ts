import { ensureBuild } from '../scripts/prepare.mjs';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { startServer } from '../server/startServer.ts';
import { report } from './report.ts';
import { measureTicks } from './tick/measureTicks.ts';
import { openPhone } from './tick/openPhone.ts';

// From a tap on a direction's box until the new value is painted: online, at a closure with many of them, while the answer
// to the tick before is still being taken in.
ensureBuild();
const server = await startServer({ dist: 'dist' });
const project = findDemoRecord(server.store.records.projects, 'name', 'Dorfring');
const muffe = findDemoRecord(project.muffen, 'designation', 'M1');

const { browser, page } = await openPhone(server.address);
await page.goto(`/projects/${project.id}/muffen/${muffe.id}/works?onlineDetails=1`);
const boxes = ['KVz 1', 'KVz 2'].map((name) =>
  page
    .getByRole('group', { name: new RegExp(`${name}\\b`) })
    .getByRole('checkbox')
    .first(),
);
await boxes[0]?.evaluate((box) => box.scrollIntoView({ block: 'center' }));
const within = await measureTicks(page, boxes);
report(`direction's tick to paint in ms, ${muffe.works.length} directions, 6 × slower`, within(0.95), 100);

await browser.close();
await server.close();
