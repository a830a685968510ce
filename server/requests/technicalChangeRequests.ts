/*
 * Handles the two stages of a cable change, each of which is previewed before it is carried out. A
 * preview returns a token, and the request that follows must send it back along with the same
 * input. For both, staging or applying builds one function that takes the project as its argument,
 * so previewOnCopy and applyPreviewed run the same code and decide which project it works on.
 */
import { VersionInput } from '../../src/core/contracts/fields.ts';
import {
  ChangeApplyInput,
  ChangeCancelInput,
  TopologyInput,
  TopologyStageInput,
} from '../../src/core/contracts/technicalChanges.ts';
import { applyTechnicalChange, cancelTechnicalChange } from '../changes/applyTechnicalChange.ts';
import { applyPreviewed, previewOnCopy } from '../changes/previewOnCopy.ts';
import { stageTopology } from '../changes/stageTopology.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { pageOfViews } from '../views/takePage.ts';
import { technicalChangeView } from '../views/technicalChangeView.ts';

/** Rerouting a cable: the change is prepared with a draft of each affected plan, then applied as a whole. */
export const technicalChangeRequests = [
  projectRequest('POST /cables/:cableId/topology/preview', { adminOnly: true }, (call) => {
    const { project, param, read } = call;
    const input = read(TopologyInput);
    return previewOnCopy(project, [param('cableId'), input], staging(call, input));
  }),

  projectRequest('POST /cables/:cableId/topology/stage', { adminOnly: true }, (call) => {
    const { project, param, read } = call;
    // The token and the confirmation are taken out so that the rest equals the input of the
    // preview. With them left in, the values passed to applyPreviewed would differ from those that
    // were previewed.
    const { token, confirmed: _, ...input } = read(TopologyStageInput);
    const staged = applyPreviewed(project, [param('cableId'), input], token, staging(call, input));
    return technicalChangeView(project, staged);
  }),

  projectRequest('GET /technical-changes', { adminOnly: true }, ({ project, query }) => {
    // A map keeps the order of insertion, so the reversed copy of its values starts with the
    // change added last.
    const newestFirst = [...project.technicalChanges.values()].reverse();
    return pageOfViews(query, newestFirst, (staged) => technicalChangeView(project, staged));
  }),

  projectRequest('GET /technical-changes/:changeId', { adminOnly: true }, ({ project, param }) =>
    technicalChangeView(project, found(project.technicalChanges.get(param('changeId')))),
  ),

  projectRequest('POST /technical-changes/:changeId/preview', { adminOnly: true }, (call) => {
    const { version } = call.read(VersionInput);
    return previewOnCopy(call.project, [call.param('changeId'), version], applying(call, version));
  }),

  projectRequest('POST /technical-changes/:changeId/apply', { adminOnly: true }, (call) => {
    const { project, param, read } = call;
    const { version, token, carryUnchanged, carryReason } = read(ChangeApplyInput);
    // A reason sent without carryUnchanged is ignored. The preview runs without a reason, and
    // neither it nor the choice to carry over is among the values passed with the token, so the
    // user can decide after seeing the preview.
    const write = applying(call, version, carryUnchanged ? carryReason : undefined);
    const applied = applyPreviewed(project, [param('changeId'), version], token, write);
    return technicalChangeView(project, applied);
  }),

  projectRequest('POST /technical-changes/:changeId/cancel', { adminOnly: true }, (call) => {
    const { project, param, read, change } = call;
    const cancelled = cancelTechnicalChange(project, change(), param('changeId'), read(ChangeCancelInput));
    return technicalChangeView(project, cancelled);
  }),
];

/**
 * The change is taken once, outside the returned function, so each run of that function uses the
 * same one. The function must write to the project it is given, not to that of the call.
 */
function staging({ store, param, change: takeTime }: ProjectCall, input: TopologyInput) {
  const change = takeTime();
  return (project: ProjectCall['project']) => stageTopology(store, project, change, param('cableId'), input);
}

function applying({ param, change: takeTime }: ProjectCall, version: number, carryReason?: string) {
  const change = takeTime();
  return (project: ProjectCall['project']) =>
    applyTechnicalChange(project, change, param('changeId'), version, carryReason);
}
