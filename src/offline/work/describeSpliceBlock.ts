import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { describeBlockReason } from '../../core/display/describeBlockReason.ts';
import type { StoredPackage } from '../offlineTypes.ts';
import { listAwaitedKvz } from './listAwaitedKvz.ts';

type KnownProject = Pick<StoredPackage, 'objects' | 'cables'>;

/** Message that says why a splice is blocked, with the cabinet's name if the device knows it. */
export function describeSpliceBlock(
  code: string,
  stored: KnownProject | undefined,
  assignmentId: string,
): string | undefined {
  const isKvzAwaited = code === 'WORK_KVZ_NOT_READY' && stored;
  return describeBlockReason(code, isKvzAwaited ? nameAwaitedKvz(stored, assignmentId) : undefined);
}

function nameAwaitedKvz({ objects, cables }: KnownProject, assignmentId: string): string | undefined {
  const splice = objects.flatMap(({ assignments = [] }) => assignments).find(({ id }) => id === assignmentId);
  if (!splice) return undefined;
  // If the device only has part of a project, the cabinet may be missing, but not the cable that leads to it.
  const places = [...objects, ...cables.flatMap(({ endpoints = [] }) => endpoints)];
  const names = listAwaitedKvz(splice, cables).map((kvzId) =>
    cleanLabel(places.find((place) => place?.id === kvzId)?.label, ''),
  );
  return names.filter(Boolean).join(', ') || undefined;
}
