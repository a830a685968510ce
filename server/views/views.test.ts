/*
 * Checks that the views of the demo projects satisfy the contracts shared with the client code.
 * The demo records are created once, and each project gets its own test case. A parse that throws
 * fails the case of that project.
 */
import { expect, it } from 'vitest';
import { CableConnectionWithDrum } from '../../src/core/contracts/cables.ts';
import { KvzDetail } from '../../src/core/contracts/kvz.ts';
import { MuffeCableWork, MuffeDetail } from '../../src/core/contracts/muffe.ts';
import { OfflinePackage } from '../../src/core/contracts/offlinePackage.ts';
import { makeDemoRecords } from '../demo/makeDemoRecords.ts';
import { Store } from '../Store.ts';
import { cableView } from './cableView.ts';
import { kvzView } from './kvzView.ts';
import { directionView, muffeView } from './muffeView.ts';
import { packageView } from './packageView.ts';

const store = new Store(undefined, (files) => makeDemoRecords('', files));
/**
 * The name comes first because it fills the %s in the test title; the test itself ignores it.
 */
const projects = [...store.records.projects.values()].map((project) => [project.name, project] as const);

it.each(projects)('creates views of %s that match their contracts', (_, project) => {
  // The first user is enough, as the package is built for a single user. The check below also
  // narrows the type.
  const [user] = store.records.users.values();
  if (user === undefined) throw new Error('The demo company has no users');
  for (const kvz of project.kvz.values()) KvzDetail.parse(kvzView(store, project, kvz));
  for (const cable of project.cables.values())
    CableConnectionWithDrum.parse(cableView(store, project, cable));
  for (const muffe of project.muffen.values()) {
    MuffeDetail.parse(muffeView(store, project, muffe));
    for (const direction of muffe.works) {
      MuffeCableWork.parse(directionView(store, project, muffe, direction));
    }
  }
  const offlinePackage = OfflinePackage.parse(packageView(store, project, user, undefined));
  // Compares the package with the records themselves, so an object left out of the package is
  // noticed even if the package matches its contract.
  expect(offlinePackage.objectCount).toBe(project.kvz.size + project.muffen.size + project.pops.size);
  expect(offlinePackage.snapshots).toHaveLength(offlinePackage.objectCount);
});
