import { cabinet } from './createCrew.ts';
import { expect, test } from './crewTest.ts';
import { listQueue, refreshPackage } from './tabSteps.ts';

test('windows whose data the browser has deleted store nothing unreadable', { tag: '@offline' }, async ({
  crew,
}) => {
  const { context, server, project } = crew;
  const [first, second, third] = [
    await crew.startWork(),
    await crew.continueWork(),
    await crew.continueWork(),
  ];
  const devtools = await context.newCDPSession(first);
  await devtools.send('Storage.clearDataForOrigin', { origin: server.address, storageTypes: 'indexeddb' });
  const enter = (tab: typeof first) => crew.enter(tab, cabinet(project), 'END_CAPS', true);
  await expect(enter(first)).rejects.toThrow('OFFLINE_LOCKED');
  await expect(enter(second)).rejects.toThrow('OFFLINE_LOCKED');

  await crew.signIn(first, 'crew1');
  await refreshPackage(first, project.id);
  await expect(enter(third)).rejects.toThrow('OFFLINE_LOCKED');
  await enter(first);
  expect(await listQueue(first)).toHaveLength(1);
});
