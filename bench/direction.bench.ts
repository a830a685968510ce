import { ensureBuild } from '../scripts/prepare.mjs';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { startServer } from '../server/startServer.ts';
import { compareTaps } from './phone/compareTaps.ts';
import { openPhone } from './phone/openPhone.ts';
import { reportRatio } from './report.ts';

// Time from a tap on a direction's checkbox until the new value is painted, as a ratio to a plain button on an
// empty page. The page shows a closure with many directions online, and the CPU is slowed down six times.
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
reportRatio(`tap on a direction, ${muffe.works.length} directions`, ...(await compareTaps(boxes)), 3);

await browser.close();
await server.close();
