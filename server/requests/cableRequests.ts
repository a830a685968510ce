/*
 * Reads and changes the cables of a project, under paths for cables and for connections. Several
 * changes go through `changed`, which finds the cable, runs the given change on it and answers
 * with its view afterwards. Choosing a drum and writing a cable end are open to crews; the other
 * changes take an administrator, and so does setting the microduct of an end.
 */
import {
  CableConstructionInput,
  CableDrumInput,
  CableEndInput,
  MuffeCableInput,
  PopTransferInput,
  TubeNameInput,
} from '../../src/core/contracts/cables.ts';
import { VersionInput } from '../../src/core/contracts/fields.ts';
import { ConnectionRenameInput } from '../../src/core/contracts/muffe.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { chooseDrum, configureCable, nameTube, renameLine } from '../changes/changeCable.ts';
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { createCable } from '../changes/createCable.ts';
import { removeCable } from '../changes/removeCable.ts';
import { transferCableEnd } from '../changes/transferCableEnd.ts';
import { type ProjectCall, projectRequest, requireAdmin } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findCable } from '../records/findCable.ts';
import { plansWithCable } from '../records/findPlan.ts';
import { hasCompletedWork } from '../records/hasCompletedWork.ts';
import type { CableRecord } from '../records/network.ts';
import { cableView } from '../views/cableView.ts';
import { planningPathView } from '../views/planningPathView.ts';
import { pageOfViews } from '../views/takePage.ts';
import { allocationsView, tubeView } from '../views/tubeView.ts';

/** The cables of a project. A connection and its cable are one record, so paths use both words. */
export const cableRequests = [
  projectRequest('GET /cables', {}, ({ store, project, query }) => {
    // With both parameters present, `kvzId` wins and `muffeId` is ignored. Without either, the
    // whole project is listed.
    const objectId = query.get('kvzId') ?? query.get('muffeId');
    const cables = objectId === null ? [...project.cables.values()] : cablesAt(project, objectId);
    const sorted = cables.sort((a, b) => naturalCompare(a.lineIdentifier, b.lineIdentifier));
    return pageOfViews(query, sorted, (cable) => cableView(store, project, cable));
  }),

  projectRequest('GET /cables/:cableId', {}, (call) => {
    const { store, project, query, param } = call;
    // Only the exact value `true` asks for the planning path. Other values give the plain view,
    // which is limited to cables in the network.
    if (query.get('planningPath') !== 'true') return cableView(store, project, cableOf(call));
    // Also finds cables outside the network, since a plan may contain one that isn't laid yet.
    const view = cableView(store, project, found(findCable(project, param('cableId'))));
    // The path is worked out from the finished view and added to it, so the client gets both in
    // one answer.
    return { ...view, planningPath: planningPathView(view) };
  }),

  projectRequest('POST /cables', { adminOnly: true }, ({ store, project, read, change: takeTime }) => {
    // Takes the input apart in two steps: parts with a role of their own are named, and the rest
    // stays in `fields`. A field added to the contract therefore reaches `createCable` through
    // `fields` unless it is named here.
    const { lineIdentifier, rezizCount, fibersPerTube, sourceMuffeId, ...input } = read(MuffeCableInput);
    const { targetType, targetId, sourceDuctId, targetDuctId, ...fields } = input;
    const change = takeTime();
    // Side `a` is the source Muffe and `b` the target, and the duct ids follow the same order. A
    // target type of `KVZ` becomes the kind `Kvz`, any other becomes `Muffe`. A cable without a
    // line identifier gets a new id in its place.
    const cable = createCable(project, change, {
      a: { kind: 'Muffe', id: sourceMuffeId },
      b: { kind: targetType === 'KVZ' ? 'Kvz' : 'Muffe', id: targetId },
      lineIdentifier: lineIdentifier ?? change.newId(),
      construction: { rezizCount, fibersPerTube },
      ductIds: [sourceDuctId, targetDuctId],
      fields,
    });
    return cableView(store, project, cable);
  }),

  projectRequest('PATCH /cables/:cableId', { adminOnly: true }, (call) =>
    changed(call, (cable) =>
      configureCable(call.project, cable, call.change(), call.read(CableConstructionInput)),
    ),
  ),

  projectRequest('PATCH /cables/:cableId/drum', {}, (call) =>
    changed(call, (cable) =>
      chooseDrum(call.project, cable, call.change(), call.read(CableDrumInput).cableDrumId),
    ),
  ),

  projectRequest('PATCH /cables/:cableId/ends/:side', {}, (call) =>
    changed(call, (cable) => {
      // The side must match one of the cable's ends exactly, or the request is refused.
      const end = found(cable.ends.find(({ side }) => side === call.param('side')));
      const input = call.read(CableEndInput);
      // Crews may send this request, so the one field reserved for administrators is checked here,
      // before anything is written. The comparison is with `undefined`, so sending `null` for the
      // microduct needs an administrator too.
      if (input.microductId !== undefined) requireAdmin(call.user);
      changeCableEnd(call.project, cable, end, call.change(), input);
    }),
  ),

  projectRequest('GET /cables/:cableId/tubes', {}, (call) => {
    const { project, query } = call;
    const cable = cableOf(call);
    // Tubes are listed in the order of the cable's own ids. An id without a tube in the project
    // makes the whole request fail.
    return pageOfViews(query, cable.tubeIds, (id) => tubeView(cable, found(project.tubes.get(id))));
  }),

  projectRequest('PATCH /cables/:cableId/tubes/:tubeId', { adminOnly: true }, (call) => {
    const { project, param, read, change } = call;
    const cable = cableOf(call);
    // Searches the cable's own tubes first. A lookup in `project.tubes` alone would also accept a
    // tube of another cable.
    const tubeId = found(cable.tubeIds.find((id) => id === param('tubeId')));
    const tube = found(project.tubes.get(tubeId));
    nameTube(project, cable, tube, change(), read(TubeNameInput));
    return tubeView(cable, tube);
  }),

  projectRequest('GET /cables/:cableId/allocations', {}, (call) =>
    allocationsView(call.project, cableOf(call)),
  ),

  projectRequest('PATCH /connections/:cableId', { adminOnly: true }, (call) =>
    changed(call, (cable) =>
      renameLine(call.project, cable, call.change(), call.read(ConnectionRenameInput)),
    ),
  ),

  projectRequest('GET /connections/:cableId/deletion-preview', { adminOnly: true }, (call) => {
    const cable = cableOf(call);
    // Plans of other statuses may contain the cable too, but only an approved one is reported as
    // blocking. This request changes nothing, and the removal below doesn't depend on it having
    // been sent.
    const plans = plansWithCable(call.project, cable.id);
    return {
      blockedByApprovedPlan: plans.some(({ status }) => status === 'APPROVED'),
      hasCompletedWork: hasCompletedWork(call.project, cable),
    };
  }),

  projectRequest('DELETE /connections/:cableId', { adminOnly: true }, (call) => {
    // Answers with an empty object, since no cable is left to show.
    removeCable(call.project, cableOf(call), call.change(), call.read(VersionInput).version);
    return {};
  }),

  projectRequest('POST /connections/:cableId/transfer-to-pop', { adminOnly: true }, (call) =>
    changed(call, (cable) =>
      transferCableEnd(call.project, cable, call.change(), call.read(PopTransferInput)),
    ),
  ),
];

/**
 * Finds only cables in the network, so a cable that has been removed is refused like an unknown
 * one.
 */
function cableOf({ project, param }: ProjectCall): CableRecord {
  return found(project.cables.get(param('cableId')));
}

/**
 * Looks the cable up before `apply` runs, so an unknown id is refused before the callbacks read
 * the body. `apply` has to alter the record itself: its result is dropped, and the view is made
 * from the same `cable`. If it throws, no view is made and the error reaches the caller.
 */
function changed(call: ProjectCall, apply: (cable: CableRecord) => void) {
  const cable = cableOf(call);
  apply(cable);
  return cableView(call.store, call.project, cable);
}
