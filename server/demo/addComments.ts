/*
 * Adds comments by both crews to KVz 1, M1 and PoP Aue. The optional code or id beside the text
 * ties a comment to a part of the object instead of the whole. Approved plans with splices should
 * exist by now, since the comments on splices otherwise get no splice id.
 */
import { addComment } from '../changes/addComment.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { Demo } from './Demo.ts';

/** Adds comments of each kind: on an object, a checklist item, a direction and a splice. */
export function addComments({ site, by, crew1, crew2 }: Demo): void {
  const muffe = findDemoRecord(site.muffen, 'designation', 'M1');
  const plans = [...site.plans.values()].filter((plan) => plan.status === 'APPROVED');
  // Takes the third assignment of the owner's first approved plan. The result is null if there is
  // no such plan or it has fewer than three assignments.
  const spliceOf = (ownerId: string) =>
    plans.find((plan) => plan.ownerId === ownerId)?.assignments[2]?.id ?? null;
  const atKvz = { kind: 'Kvz', id: findDemoRecord(site.kvz, 'number', 'KVz 1').id } as const;
  const atMuffe = { kind: 'Muffe', id: muffe.id } as const;
  const atPop = { kind: 'Pop', id: findDemoRecord(site.pops, 'designation', 'PoP Aue').id } as const;

  addComment(site, atKvz, by(crew1, 3), { text: 'Schlüssel klemmt, Fett mitbringen.' });
  addComment(site, atKvz, by(crew2, 2), { text: 'Rohr 3 noch ohne Endkappe.', itemCode: 'PIPES' });
  addComment(site, atMuffe, by(crew1, 2), { text: 'Dichtung erneuert.', checklistCode: 'ENCLOSURE' });
  // Belongs to the closure's second direction, or to none if it has fewer than two.
  addComment(site, atMuffe, by(crew2, 2), {
    text: 'Kabelreserve zu kurz.',
    workId: muffe.works[1]?.id ?? null,
  });
  addComment(site, atMuffe, by(crew1, 2), {
    text: 'Dämpfung gemessen: 0,05 dB.',
    assignmentId: spliceOf(muffe.id),
  });
  addComment(site, atPop, by(crew2, 2), { text: 'Raum ist nur bis 18 Uhr zugänglich.' });
  addComment(site, atPop, by(crew1, 2), {
    text: 'Position bitte prüfen.',
    assignmentId: spliceOf(atPop.id),
  });
}
