import { expect, test } from 'vitest';
import { isOfflineCapablePath } from './isOfflineCapablePath.ts';

const offlineCapable = `/ /home /materials /cloud-storage /tasks /projects /projects/import /projects/import/S /more
  /settings /browse/kvz /browse/work.title /projects/P /projects/P/schachts /projects/P/topology /projects/P/work.title
  /projects/P/module/aufmass /projects/P/kvz/K /projects/P/kvz/K/photos /projects/P/kvz/K/allocate /projects/P/kvz/newton
  /projects/P/muffen/M /projects/P/pops/Q/evs /projects/P/cables/C /projects/P/splices/A`;
const onlineOnly = `/login /offline /users /admin /admin/trash /admin/pdf /browse /projects/new /projects/P/newsletter
  /projects/P/manage /projects/manage /projects/P/network-planning /projects/P/splice-planning /projects/P/network-planning/kvz
  /projects/P/kvz/new /projects/P/kvz/new/photos /projects/P/kvz/K/allocate/M/C /projects/P/pops/Q/evs/E /projects/P/schachts/X
  /projects/P/bundles/B /projects/P/documents/D /projects/P/cables/new /projects/P/cables/C/x`;

test.each(offlineCapable.split(/\s+/))('%s works with the device’s data', (path) => {
  expect(isOfflineCapablePath(path)).toBe(true);
});

test.each(onlineOnly.split(/\s+/))('%s needs the server', (path) => {
  expect(isOfflineCapablePath(path)).toBe(false);
});
