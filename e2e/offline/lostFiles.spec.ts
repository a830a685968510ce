import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startSite } from '../fixtures.ts';
import { cabinet, createCrew } from './createCrew.ts';
import { expect, test } from './crewTest.ts';
import { photographNoise } from './photographNoise.ts';
import { listQueue, refreshPackage, runSync } from './tabSteps.ts';

test('files that the browser loses in a crash don’t block other operations', { tag: '@offline' }, async ({
  playwright,
  pages,
  launchOptions,
}) => {
  const server = await startSite(pages);
  const profile = mkdtempSync(join(tmpdir(), 'profile-'));
  const startBrowser = () =>
    playwright.chromium.launchPersistentContext(profile, { ...launchOptions, baseURL: server.address });

  const before = await startBrowser();
  const crew = createCrew(server, before);
  const tab = await crew.startWork();
  await photographNoise(crew, tab);
  await crew.comment(tab, 'behind the photo');
  await before.close();
  // Chromium stores each large record in a separate file.
  const databases = join(profile, 'Default', 'IndexedDB');
  for (const name of readdirSync(databases)) {
    if (name.endsWith('.blob')) rmSync(join(databases, name), { recursive: true });
  }

  const after = await startBrowser();
  const next = createCrew(server, after);
  const nextTab = await next.openTab();
  await next.signIn(nextTab, 'crew1');
  await runSync(nextTab);
  expect(await listQueue(nextTab)).toMatchObject([
    { syncStatus: 'REJECTED', lastError: 'OFFLINE_CORRUPT' },
    { syncStatus: 'SYNCED' },
  ]);
  await refreshPackage(nextTab, crew.project.id);
  expect(await next.enter(nextTab, cabinet(crew.project), 'END_CAPS', true)).toMatchObject({
    localSequence: 3,
  });

  await after.close();
  await server.close();
  rmSync(profile, { recursive: true });
});
