import type { WorkAssignment } from '../../src/core/contracts/work.ts';
import type { PhotoContext, PhotoScopeChoice, ServerPhoto } from '../../src/core/contracts/workPhotos.ts';
import { found } from '../Refusal.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { PhotoRecord } from '../records/notes.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { describePoint } from './describePoint.ts';
import { nameSplicedTube } from './nameSplicedTube.ts';
import { userRef } from './people.ts';
import { spliceViews } from './spliceViews.ts';

/** Users couldn't find a splice in a longer list. */
const offeredSplices = 100;

export function photoView(store: Store, photo: PhotoRecord): ServerPhoto {
  const { id, version, scope, authorId, capturedAt, uploadedAt, storageProvider, comment, gps } = photo;
  const author = userRef(store, authorId);
  return { id, version, scope, author, authorId, capturedAt, uploadedAt, storageProvider, comment, gps };
}

/** What photos of an object can be about. The splice with `assignmentId` is always included. */
export function photoContext(
  store: Store,
  project: ProjectRecord,
  point: WorkPoint,
  assignmentId: string | null,
): PhotoContext {
  const splices = point.kind === 'Kvz' ? [] : spliceViews(store, project, point.id);
  const offered = splices.filter((splice, index) => index < offeredSplices || splice.id === assignmentId);
  return {
    label: describePoint(project, point).label,
    scopes: [
      { scope: { type: 'GENERAL' } },
      ...listInstallation(project, point),
      ...offered.map((splice) => offerSplice(project, splice)),
    ],
    hasMoreAssignments: offered.length < splices.length,
  };
}

function listInstallation(project: ProjectRecord, { id }: WorkPoint): PhotoScopeChoice[] {
  const kvz = project.kvz.get(id);
  const muffe = project.muffen.get(id);
  if (kvz !== undefined) {
    return kvz.checklist.map(({ id: itemId, code }) => ({ scope: { type: 'KVZ_CHECKLIST', itemId, code } }));
  }
  if (muffe === undefined) return [{ scope: { type: 'POP_INSTALLATION' } }];
  return [
    ...muffe.checklist.map(
      ({ id: itemId, code }): PhotoScopeChoice => ({ scope: { type: 'MUFFE_CHECKLIST', itemId, code } }),
    ),
    ...muffe.works.map(
      ({ id: workId, cableId }): PhotoScopeChoice => ({
        scope: { type: 'MUFFE_DIRECTION', workId },
        caption: found(project.cables.get(cableId)).cableDesignation ?? '',
      }),
    ),
  ];
}

function offerSplice(project: ProjectRecord, splice: WorkAssignment): PhotoScopeChoice {
  const { id: assignmentId, plan, sourceCable, targetCable, evs } = splice;
  const target = targetCable
    ? `${targetCable} ${nameSplicedTube(project, splice, 'target')}`
    : `EVS ${evs ?? ''}`;
  return {
    scope: { type: 'SPLICE', assignmentId, planId: found(plan?.id) },
    caption: `${sourceCable} ${nameSplicedTube(project, splice, 'source')} → ${target}`.trim(),
  };
}
