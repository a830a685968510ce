import { expect, type Page } from '@playwright/test';
import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';
import { type Crew, listQueue } from './createCrew.ts';

/**
 * Every operation that a device took for stored is on the server once and under its user, or still on the device. The
 * server holds nothing else of these users.
 */
export async function checkBooks(crews: readonly Crew[]): Promise<void> {
  const problems: string[] = [];
  for (const crew of crews) problems.push(...(await checkDevice(crew)));
  for (const crew of crews.slice(0, 1)) problems.push(...checkServer(crew, crews));
  expect(problems).toEqual([]);
}

async function checkDevice(crew: Crew): Promise<string[]> {
  const problems: string[] = [];
  const tab = await crew.openTab();
  for (const userId of new Set([...crew.entered.values()].map(({ wire }) => wire.userId))) {
    const login = crew.server.store.records.users.get(userId)?.login ?? '';
    await crew.signIn(tab, login);
    const queue = new Map((await listQueue(tab)).map((item) => [item.wire.operationId, item]));
    const images = new Set(await listImages(tab));
    for (const operation of crew.entered.values()) {
      const { wire } = operation;
      if (wire.userId !== userId) continue;
      const item = queue.get(wire.operationId);
      const applied = isApplied(crew, operation);
      const say = (text: string) =>
        problems.push(`${wire.operationType} ${wire.operationId} of ${login}: ${text}`);
      if (!item && !applied) say('lost');
      if (item?.syncStatus === 'SYNCED' && !applied) say('counts as delivered, but never arrived');
      if (wire.operationType === 'PHOTO_UPLOAD' && item) {
        const needsImage = item.syncStatus !== 'SYNCED' && item.lastError !== 'OFFLINE_CANCELLED';
        const isMissed = item.lastError === 'PHOTO_LOCAL_MISSING';
        if (needsImage !== images.has(wire.operationId) && !isMissed) {
          say(`${item.syncStatus} ${needsImage ? 'without' : 'with'} an image`);
        }
      }
    }
  }
  await tab.close();
  return problems;
}

function checkServer({ server, startedAt }: Crew, crews: readonly Crew[]): string[] {
  const entered = new Map(crews.flatMap((crew) => [...crew.entered]));
  const userIds = new Set([...entered.values()].map(({ wire }) => wire.userId));
  const problems: string[] = [];
  for (const project of server.store.records.projects.values()) {
    const changes = project.activity.filter(
      ({ createdAt, actorId }) => createdAt > startedAt && userIds.has(actorId),
    );
    const expected: string[] = [];
    for (const [operationId, { appliedAt, resolution }] of project.appliedOperations) {
      const wire = entered.get(operationId)?.wire;
      const photo = project.photos.get(operationId);
      if (!wire) problems.push(`${operationId} was applied, but nobody entered it`);
      else if (photo && photo.authorId !== wire.userId) problems.push(`${operationId} changed its author`);
      else if (!resolution && !wire.operationType.startsWith('PHOTO_')) {
        expected.push(`${appliedAt} ${wire.userId}`);
      }
    }
    // Each operation leaves its own line in the project's history, and nothing else does.
    const found = changes.map(({ createdAt, actorId }) => `${createdAt} ${actorId}`);
    for (const line of expected) {
      if (found.filter((other) => other === line).length !== 1)
        problems.push(`Not once in the history: ${line}`);
    }
    for (const line of found) if (!expected.includes(line)) problems.push(`From no operation: ${line}`);
  }
  return problems;
}

function listImages(tab: Page): Promise<string[]> {
  return tab.evaluate(async () => {
    const records = await window.device.layer.listVaultRecords('photo');
    return records.map(({ key }) => key.slice(key.lastIndexOf('|') + 1));
  });
}

function isApplied({ server }: Crew, { wire }: QueuedOperation): boolean {
  const project = server.store.records.projects.get(wire.projectId);
  return project?.appliedOperations.has(wire.operationId) ?? false;
}
