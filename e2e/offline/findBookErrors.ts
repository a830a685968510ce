import type { Page } from '@playwright/test';
import type { QueuedOperation } from '../../src/offline/offlineTypes.ts';
import type { Crew } from './createCrew.ts';
import { listQueue } from './tabSteps.ts';

/**
 * Each operation that a device has reported as stored must be on the server once and under its user, or still on
 * the device. The server must have no other changes by these users. Returns a list of problems.
 */
export async function findBookErrors(crews: readonly Crew[]): Promise<string[]> {
  const errors: string[] = [];
  for (const crew of crews) errors.push(...(await checkDevice(crew)));
  for (const crew of crews.slice(0, 1)) errors.push(...checkServer(crew, crews));
  return errors;
}

async function checkDevice(crew: Crew): Promise<string[]> {
  const problems: string[] = [];
  const tab = await crew.openTab();
  for (const login of crew.logins) {
    const userId = await crew.signIn(tab, login);
    const queue = new Map((await listQueue(tab)).map((item) => [item.wire.operationId, item]));
    const images = new Set(await listImages(tab));
    for (const [operationId, item] of queue) {
      const isEntered = crew.entered.has(operationId);
      if (!isEntered && !crew.takeDoubtful()) problems.push(`On the device, but not entered: ${operationId}`);
      crew.entered.set(operationId, item);
    }
    for (const operation of crew.entered.values()) {
      if (operation.wire.userId !== userId) continue;
      const { operationId, operationType } = operation.wire;
      const item = queue.get(operationId);
      const problem = findProblem(item, isApplied(crew, operation), images.has(operationId));
      if (problem) problems.push(`${operationType} ${operationId} of ${login}: ${problem}`);
    }
  }
  await tab.close();
  return problems;
}

function findProblem(
  item: QueuedOperation | undefined,
  isApplied: boolean,
  hasImage: boolean,
): string | undefined {
  if (!item) return isApplied ? undefined : 'lost';
  const { wire, syncStatus, lastError } = item;
  if (syncStatus === 'SYNCED' && !isApplied) return 'marked as delivered, but never arrived';
  if (wire.operationType !== 'PHOTO_UPLOAD' || lastError === 'PHOTO_LOCAL_MISSING') return undefined;
  const needsImage = syncStatus !== 'SYNCED' && lastError !== 'OFFLINE_CANCELLED';
  if (needsImage === hasImage) return undefined;
  return `${syncStatus} ${hasImage ? 'with' : 'without'} an image`;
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
    const doubted = new Set<string>();
    for (const [operationId, { appliedAt, resolution }] of project.appliedOperations) {
      const wire = entered.get(operationId)?.wire;
      const photo = project.photos.get(operationId);
      if (!wire && crews.some((crew) => crew.takeDoubtful())) doubted.add(appliedAt);
      else if (!wire) problems.push(`${operationId} was applied, but nobody entered it`);
      else if (photo && photo.authorId !== wire.userId) problems.push(`${operationId} changed its author`);
      else if (!resolution && !wire.operationType.startsWith('PHOTO_')) {
        expected.push(`${appliedAt} ${wire.userId}`);
      }
    }
    // Each of these operations adds exactly one entry to the project's history, and nothing else adds any.
    const found = changes
      .filter(({ createdAt }) => !doubted.has(createdAt))
      .map(({ createdAt, actorId }) => `${createdAt} ${actorId}`);
    for (const line of expected) {
      if (found.filter((other) => other === line).length !== 1)
        problems.push(`Not exactly once in the project's history: ${line}`);
    }
    for (const line of found)
      if (!expected.includes(line)) problems.push(`In the project's history without an operation: ${line}`);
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
