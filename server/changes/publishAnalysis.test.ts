/*
 * Guards the analysis of large plans against growing too slow or storing too much. Each case
 * builds 3000 lines that are hard to tell apart or share one object, publishes the analysis, and
 * then checks CPU time, number of entries, warnings and size.
 */
import { expect, it } from 'vitest';
import { findDemoRecord } from '../findDemoRecord.ts';
import { startDemoSite } from '../startDemoSite.ts';
import { startAnalysis } from './changeAnalysis.ts';
import { addDocument } from './changeDocument.ts';
import { publishAnalysis } from './publishAnalysis.ts';

const count = 3000;

it.each<[string, (at: number) => string]>([
  ['repeats the label of one KVz', () => 'KVz 1, Am Ring 1'],
  ['has a Muffe with the same name in each Schacht', (at) => `Muffe M1, Schacht S${at}`],
  ['repeats the name of one cable', (at) => `Kabel V1, 96F, KVz ${at} - KVz ${at + count}`],
  [
    'connects all cables to one Muffe',
    (at) => {
      // The first line names the Muffe, and the other 2999 are cables that have it as their start
      // or end in turn.
      if (at === 0) return 'Muffe M1, Schacht S1';
      return at % 2 ? `Kabel V${at}, 96F, M1 - KVz ${at}` : `Kabel V${at}, 96F, KVz ${at} - M1`;
    },
  ],
])('limits the time and the result size of an analysis for a large plan that %s', async (_, write) => {
  const { server, project } = await startDemoSite('Erlengrund');
  const { store } = server;
  const change = () => store.changeBy(findDemoRecord(store.records.users, 'login', 'office'));
  const lines = Array.from({ length: count }, (_, at) => {
    // Spreads the lines over 50 columns, each a little lower than the one before, so no two
    // rectangles are equal.
    return { text: write(at), rectangle: { x: (at % 50) / 50, y: at / count, width: 0.01, height: 0.001 } };
  });
  const bytes = Buffer.from('%PDF');
  const told = { title: 'Plan', documentVersion: '1', originalName: 'plan.pdf' };
  const document = addDocument(project, change(), told, { bytes, pages: [lines] });
  store.files.write(project.id, document.id, bytes);
  const run = startAnalysis(store, project, document, change(), { version: 0, ocr: false }, 1);

  // Measures CPU time, which doesn't depend on how busy the machine is.
  const started = process.cpuUsage();
  publishAnalysis(project, run, change());
  // `cpuUsage` counts microseconds, so the limit is 3 seconds.
  expect(process.cpuUsage(started).user).toBeLessThan(3_000_000);
  // Even repeated labels get an entry each, since a run matches an entry at most once by its name.
  expect(run.entryIds).toHaveLength(count);
  expect(run.warnings).toEqual(['TEXT_TRUNCATED']);
  expect(JSON.stringify(run).length / count).toBeLessThan(8000);
  await server.close();
});
