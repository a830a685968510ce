import type { PackageCable, SnapshotData } from '../core/contracts/offlinePackage.ts';
import { PhotoScope } from '../core/contracts/photos.ts';
import type { WorkAssignment, WorkObject, WorkObjectKind } from '../core/contracts/work.ts';
import type { PhotoScopeChoice } from '../core/contracts/workPhotos.ts';
import { nameMentionedCableBesideEnds } from '../core/display/nameMentionedCable.ts';
import { nameSplicedCable } from '../core/display/nameSplicedCable.ts';
import { nameSplicedTube } from '../core/display/nameSplicedTube.ts';
import { nameSpliceTarget } from '../core/display/nameSpliceTarget.ts';

/** Lists the subjects that photos of an object can document, as far as its offline package contains them. */
export function photoScopes(
  kind: WorkObjectKind,
  snapshot: SnapshotData,
  object: Pick<WorkObject, 'assignments'>,
  cables: readonly PackageCable[],
): PhotoScopeChoice[] {
  const general: PhotoScopeChoice = { scope: { type: 'GENERAL' } };
  const splices = (object.assignments ?? []).flatMap((assignment) => listSplice(assignment, cables));
  switch (kind) {
    case 'Kvz':
      return [general, ...listItems('KVZ_CHECKLIST', snapshot)];
    case 'Muffe':
      return [
        general,
        ...listItems('MUFFE_CHECKLIST', snapshot),
        ...listDirections(snapshot, cables),
        ...splices,
      ];
    case 'Pop':
      return [general, { scope: { type: 'POP_INSTALLATION' } }, ...splices];
  }
}

/**
 * Returns the scope of a splice, for both the photo button beside it and the list of subjects, so that they match.
 */
export function splicePhotoScope({ id, plan, offline }: WorkAssignment): PhotoScope | undefined {
  return toScope({ type: 'SPLICE', assignmentId: id, planId: plan?.id ?? offline?.plan?.id });
}

function listItems(type: 'KVZ_CHECKLIST' | 'MUFFE_CHECKLIST', { checklist = [] }: SnapshotData) {
  return checklist.flatMap(({ id, code, item }) =>
    offer(toScope({ type, itemId: item?.id ?? id, code: item?.code ?? code })),
  );
}

function listDirections({ works = [] }: SnapshotData, cables: readonly PackageCable[]): PhotoScopeChoice[] {
  return works.map(({ id, connectionId, connection }) => ({
    scope: { type: 'MUFFE_DIRECTION', workId: id },
    caption: nameMentionedCableBesideEnds({ ...connection, id: connectionId }, cables),
  }));
}

function listSplice(assignment: WorkAssignment, cables: readonly PackageCable[]): PhotoScopeChoice[] {
  return offer(splicePhotoScope(assignment), describeSplice(assignment, cables));
}

function describeSplice(assignment: WorkAssignment, cables: readonly PackageCable[]): string {
  const source = assignment.sourceTube && nameSplicedTube(assignment, 'source', cables);
  const target = nameSpliceTarget(assignment, cables, ' ');
  return [nameSplicedCable(assignment, 'source', cables), source, '→', target].filter(Boolean).join(' ');
}

function offer(scope: PhotoScope | undefined, caption?: string): PhotoScopeChoice[] {
  return scope ? [{ scope, caption }] : [];
}

/** Returns undefined if an id is missing, as in older packages. Photos can't be assigned to such work. */
function toScope(value: unknown): PhotoScope | undefined {
  return PhotoScope.safeParse(value).data;
}
