/*
 * Answers requests that list, read, create and change the cabinets of one project. Every change to
 * an existing cabinet goes through one helper, which looks up the record by the id in the path,
 * lets the route's callback modify it in place and builds the answer from the same record.
 * Creating a cabinet and changing its place are reserved for administrators as whole routes, while
 * the cassette route decides from the submitted numbers whether administrator rights are needed.
 */
import { KvzChecklistCode } from '../../src/core/contracts/enumerations.ts';
import {
  ChecklistItemInput,
  KvzCableLengthInput,
  KvzCassettesInput,
  KvzInput,
  KvzLabelInput,
  KvzUpdateInput,
} from '../../src/core/contracts/kvz.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import {
  changeKvzPlace,
  countKvzCassettes,
  setKvzLabel,
  setKvzLength,
  tickKvzItem,
} from '../changes/changeKvz.ts';
import { createKvz } from '../changes/createKvz.ts';
import { type ProjectCall, projectRequest, requireAdmin } from '../http/request.ts';
import { found } from '../Refusal.ts';
import type { KvzRecord } from '../records/network.ts';
import { kvzView } from '../views/kvzView.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { pageOfViews } from '../views/takePage.ts';

/** Street cabinets. Crews record their work, the office creates cabinets and plans the number of cassettes. */
export const kvzRequests = [
  projectRequest('GET /kvz', {}, ({ store, project, query }) => {
    const cabinets = [...project.kvz.values()]
      .filter(({ number, address }) => matchesSearch(query, number, address))
      .sort((a, b) => naturalCompare(a.number, b.number));
    // Paging comes last, so the pages are cut from the matching cabinets in their sorted order.
    return pageOfViews(query, cabinets, (kvz) => kvzView(store, project, kvz));
  }),

  projectRequest('GET /kvz/:kvzId', {}, (call) => kvzView(call.store, call.project, kvzOf(call))),

  projectRequest('POST /kvz', { adminOnly: true }, ({ store, project, read, change }) =>
    kvzView(store, project, createKvz(project, change(), read(KvzInput))),
  ),

  projectRequest('PATCH /kvz/:kvzId', { adminOnly: true }, (call) =>
    changed(call, (kvz) => changeKvzPlace(call.project, kvz, call.change(), call.read(KvzUpdateInput))),
  ),

  projectRequest('PATCH /kvz/:kvzId/checklist/:code', {}, (call) =>
    changed(call, (kvz) => {
      // Searching the options turns the raw path text into a typed code. An unknown code yields
      // undefined, which found refuses before anything is ticked.
      const code = found(KvzChecklistCode.options.find((option) => option === call.param('code')));
      tickKvzItem(call.project, kvz, call.change(), code, call.read(ChecklistItemInput));
    }),
  ),

  projectRequest('PATCH /kvz/:kvzId/label', {}, (call) =>
    changed(call, (kvz) => setKvzLabel(call.project, kvz, call.change(), call.read(KvzLabelInput))),
  ),

  projectRequest('PATCH /kvz/:kvzId/length', {}, (call) =>
    changed(call, (kvz) => setKvzLength(call.project, kvz, call.change(), call.read(KvzCableLengthInput))),
  ),

  projectRequest('PATCH /kvz/:kvzId/cassettes', {}, (call) =>
    changed(call, (kvz) => {
      const counts = call.read(KvzCassettesInput);
      // With an old version, a different planned count may only be outdated. The request is then refused as stale,
      // not as forbidden.
      const isCurrent = counts.version === kvz.cassetteVersion;
      // If 10 cassettes are planned, a crew may send 10 along with its own counts, but sending 12
      // needs an administrator. The check runs before the change, so a forbidden request leaves
      // the cabinet as it was.
      if (isCurrent && counts.plannedCassettes !== kvz.plannedCassettes) requireAdmin(call.user);
      countKvzCassettes(call.project, kvz, call.change(), counts);
    }),
  ),
];

function kvzOf({ project, param }: ProjectCall): KvzRecord {
  return found(project.kvz.get(param('kvzId')));
}

/**
 * The callback's result is ignored, so it must modify the record it is given. The view is built
 * afterwards and therefore shows the change.
 */
function changed(call: ProjectCall, apply: (kvz: KvzRecord) => void) {
  const kvz = kvzOf(call);
  apply(kvz);
  return kvzView(call.store, call.project, kvz);
}
