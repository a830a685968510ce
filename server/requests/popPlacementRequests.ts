/*
 * Offers EVS numbers for a POP, and places tubes in EVS either for one cable in the workspace of a
 * POP or for the cables of a draft. Both ways have a preview and a save that build the same change
 * from the same input. The preview applies it to a copy, and the save passes the token of that
 * preview to applyPreviewed. The two routes of a pair must therefore stay alike in what they take
 * as input, or saves are refused as stale.
 */
import { z } from 'zod';
import {
  AutoAssignInput,
  AutoAssignSaveInput,
  type EvsOptionsWindow,
  PopSaveInput,
} from '../../src/core/contracts/networkPlanning.ts';
import { autoAssign } from '../changes/autoAssign.ts';
import { describeEvs, HIGHEST_EVS_NUMBER } from '../changes/placeTubes.ts';
import { applyPreviewed, previewOnCopy } from '../changes/previewOnCopy.ts';
import { savePopCable } from '../changes/savePopCable.ts';
import { projectRequest, type RequestDefinition } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import { planView } from '../views/planView.ts';
import { workspaceSaved } from '../views/workspaceView.ts';

/**
 * Values from a query are text, so they are converted first. As from can't exceed the highest
 * number, the window of a valid request contains at least one EVS.
 */
const EvsNumber = z.coerce.number().int().min(1).max(HIGHEST_EVS_NUMBER);
/**
 * The text "2,5" becomes the numbers 2 and 5. Empty parts are removed before the conversion, which
 * would turn them into 0 and fail the minimum of 1.
 */
const OptionsQuery = z.object({
  from: EvsNumber,
  pageSize: z.coerce.number().int().min(1).max(24),
  numbers: z
    .string()
    .transform((text): unknown[] => text.split(',').filter((number) => number !== ''))
    .pipe(z.array(EvsNumber)),
});

/** Enough for all tubes of a large cable with their positions. */
const preview = { adminOnly: true, maxBytes: 512 * 1024 } as const;
/**
 * A save that is repeated with the same requestId gets the first answer again.
 */
const save = { ...preview, once: true } as const;

/** Finding EVS with free positions at a POP, and assigning tubes to them. */
export const popPlacementRequests: readonly RequestDefinition[] = [
  projectRequest('GET /planning-workspace/POP/:popId/evs-options', {}, ({ project, param, query }) => {
    const pop = found(project.pops.get(param('popId')));
    // The default comes first, so that a query without numbers is valid and a given value replaces
    // it.
    const asked = OptionsQuery.safeParse({ numbers: '', ...Object.fromEntries(query) });
    if (!asked.success) throw new Refusal(400, 'VALIDATION_ERROR');
    const { from, pageSize, numbers } = asked.data;
    const to = Math.min(from + pageSize - 1, HIGHEST_EVS_NUMBER);
    const window = Array.from({ length: to - from + 1 }, (_, index) => from + index);
    // A chosen number can also lie in the window, and the set keeps it from being listed twice.
    // Without the comparison, sort would compare the numbers as text and put 10 before 2.
    const shown = [...new Set([...numbers, ...window])].sort((a, b) => a - b);
    return {
      from,
      pageSize,
      to,
      maximumNumber: HIGHEST_EVS_NUMBER,
      nextFrom: to < HIGHEST_EVS_NUMBER ? to + 1 : null,
      options: shown.map((number) => describeEvs(project, pop.id, number)),
    } satisfies EvsOptionsWindow;
  }),

  projectRequest('POST /planning-workspace/POP/:popId/preview', preview, (call) => {
    const { project, param, read, change } = call;
    // The requestId and the token differ between a preview and its save, so they must not be part
    // of the input that both have in common.
    const { requestId: _, evsToken: __, ...input } = read(PopSaveInput);
    return previewOnCopy(project, input, savePopCable(param('popId'), change(), input));
  }),

  projectRequest('POST /planning-workspace/POP/:popId/save', save, (call) => {
    const { project, param, read, change } = call;
    const { requestId: _, evsToken = '', ...input } = read(PopSaveInput);
    const plan = applyPreviewed(project, input, evsToken, savePopCable(param('popId'), change(), input));
    return workspaceSaved(project, plan);
  }),

  projectRequest('POST /pop-splice-plans/:planId/auto-assign/preview', preview, (call) => {
    const { project, param, read, change } = call;
    const input = read(AutoAssignInput);
    return previewOnCopy(project, input, autoAssign(param('planId'), change(), input));
  }),

  projectRequest('POST /pop-splice-plans/:planId/auto-assign/save', save, (call) => {
    const { store, project, param, read, change } = call;
    const { token, requestId: _, ...input } = read(AutoAssignSaveInput);
    const plan = applyPreviewed(project, input, token, autoAssign(param('planId'), change(), input));
    return planView(store, project, plan);
  }),
];
