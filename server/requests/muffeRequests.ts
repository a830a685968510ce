/*
 * Answers requests about a project's Muffen: searching and reading them, changing them, editing
 * their directions, and connecting them to another point with a new cable. A Muffe is looked up in
 * the project of the call, so an id that this project doesn't hold isn't found. Changes to the
 * Muffe itself run through one wrapper that applies them and answers with the fresh view, while a
 * change to a direction answers with the view of that direction.
 */
import { MuffeChecklistCode } from '../../src/core/contracts/enumerations.ts';
import { ChecklistItemInput } from '../../src/core/contracts/kvz.ts';
import {
  ConnectionInput,
  DirectionsConfirmationInput,
  MuffeCableWorkInput,
  MuffeCassettesInput,
  MuffeRenameInput,
} from '../../src/core/contracts/muffe.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import {
  changeDirection,
  chooseMuffeCassettes,
  confirmDirections,
  renameMuffe,
  tickMuffeItem,
} from '../changes/changeMuffe.ts';
import { createCable } from '../changes/createCable.ts';
import { type ProjectCall, projectRequest, requireAdmin } from '../http/request.ts';
import { found } from '../Refusal.ts';
import type { MuffeRecord } from '../records/network.ts';
import { cableView } from '../views/cableView.ts';
import { describePoint } from '../views/describePoint.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { directionView, muffeView } from '../views/muffeView.ts';
import { pageOfViews } from '../views/takePage.ts';

export const muffeRequests = [
  projectRequest('GET /muffen', {}, ({ store, project, query }) => {
    // Label and address are worked out before filtering because the search needs both and the sort
    // needs the label.
    const closures = [...project.muffen.values()]
      .map((muffe) => ({ muffe, ...describePoint(project, { kind: 'Muffe', id: muffe.id }) }))
      .filter(({ label, address }) => matchesSearch(query, label, address))
      .sort((a, b) => naturalCompare(a.label, b.label));
    return pageOfViews(query, closures, ({ muffe }) => muffeView(store, project, muffe));
  }),

  projectRequest('GET /muffen/:muffeId', {}, (call) => muffeView(call.store, call.project, muffeOf(call))),

  projectRequest('PATCH /muffen/:muffeId', { adminOnly: true }, (call) =>
    changed(call, (muffe) => renameMuffe(call.project, muffe, call.change(), call.read(MuffeRenameInput))),
  ),

  projectRequest('PATCH /muffen/:muffeId/checklist/:code', {}, (call) =>
    changed(call, (muffe) => {
      // The parameter is a plain string. Picking the matching option gives it the enumeration's
      // type, and an unknown code ends like a missing record.
      const code = found(MuffeChecklistCode.options.find((option) => option === call.param('code')));
      tickMuffeItem(call.project, muffe, call.change(), code, call.read(ChecklistItemInput));
    }),
  ),

  projectRequest('PATCH /muffen/:muffeId/cassettes', {}, (call) =>
    changed(call, (muffe) =>
      chooseMuffeCassettes(call.project, muffe, call.change(), call.read(MuffeCassettesInput)),
    ),
  ),

  projectRequest('PATCH /muffen/:muffeId/confirmation', {}, (call) =>
    changed(call, (muffe) =>
      confirmDirections(call.project, muffe, call.change(), call.read(DirectionsConfirmationInput)),
    ),
  ),

  projectRequest('GET /muffen/:muffeId/works', {}, (call) => {
    const { store, project, query } = call;
    const muffe = muffeOf(call);
    return pageOfViews(query, muffe.works, (direction) => directionView(store, project, muffe, direction));
  }),

  projectRequest('PATCH /muffen/:muffeId/works/:workId', {}, (call) => {
    const { store, project, user, param, read, change } = call;
    const muffe = muffeOf(call);
    const direction = found(muffe.works.find(({ id }) => id === param('workId')));
    // Whatever remains in data is reserved for admins. A body of { version: 3, prepared: true }
    // leaves data empty, so other users may send it too; one field beyond the version and the
    // three flags makes the whole request admin-only. The check precedes the change, so a refused
    // mixed request doesn't apply its flags either.
    const { version, prepared, spliced, cableLabelInstalled, ...data } = read(MuffeCableWorkInput);
    if (Object.keys(data).length > 0) requireAdmin(user);
    const flags = { prepared, legacySpliced: spliced, cableLabelInstalled };
    changeDirection(project, muffe, direction, change(), { version, ...flags, ...data });
    return directionView(store, project, muffe, direction);
  }),

  projectRequest('POST /muffen/:muffeId/connections', { adminOnly: true }, (call) => {
    const { store, project, read, change } = call;
    const { targetType, targetId, lineIdentifier } = read(ConnectionInput);
    // The Muffe from the path is the first end of the cable. A target type other than KVZ makes
    // the second end a Muffe as well.
    const cable = createCable(project, change(), {
      a: { kind: 'Muffe', id: muffeOf(call).id },
      b: { kind: targetType === 'KVZ' ? 'Kvz' : 'Muffe', id: targetId },
      lineIdentifier,
      construction: null,
    });
    return cableView(store, project, cable);
  }),
];

function muffeOf({ project, param }: ProjectCall): MuffeRecord {
  return found(project.muffen.get(param('muffeId')));
}

/**
 * Nothing awaits apply, so it has to finish synchronously; otherwise the view below could be built
 * before the change is made.
 */
function changed(call: ProjectCall, apply: (muffe: MuffeRecord) => void) {
  const muffe = muffeOf(call);
  apply(muffe);
  return muffeView(call.store, call.project, muffe);
}
