/*
 * Serves the requests under a Muffe's reserve-allocation path. One request reads the current view;
 * the others come in pairs, in which a preview passes a change to previewOnCopy and a confirmation
 * passes the same kind of change to applyPreviewed together with a token. Both halves of a pair
 * build the change with the same function, from the Muffe in the path, change() and the input, so
 * a new parameter has to be added to both.
 */
import {
  AllocationConfirmInput,
  AllocationInput,
  ReleaseConfirmInput,
  ReleaseInput,
} from '../../src/core/contracts/planning.ts';
import { allocateReserves, releaseSplice } from '../changes/allocateReserves.ts';
import { applyPreviewed, previewOnCopy } from '../changes/previewOnCopy.ts';
import { projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { findFeed } from '../records/findFeed.ts';
import { allocationView } from '../views/allocationView.ts';

/** Enough for 2,048 pairs of tubes. */
const maxBytes = 256 * 1024;
const preview = { adminOnly: true, maxBytes } as const;
/**
 * Takes over the preview's options, so the token and the input of a confirmation have to fit into
 * the same 262,144 bytes.
 */
const confirmation = { ...preview, once: true } as const;

/** Splicing a Muffe's reserves for a KVz behind it, and releasing such splices. */
export const allocationRequests = [
  projectRequest('GET /muffen/:muffeId/reserve-allocation', {}, (call) => {
    const { project, query, param } = call;
    // An absent query parameter is null, so both go through found before findFeed gets them.
    const feed = findFeed(project, {
      muffeId: param('muffeId'),
      kvzId: found(query.get('kvzId')),
      targetConnectionId: found(query.get('targetConnectionId')),
    });
    return allocationView(project, feed);
  }),

  projectRequest('POST /muffen/:muffeId/reserve-allocation/preview', preview, (call) => {
    const { project, param, read, change } = call;
    const input = read(AllocationInput);
    return previewOnCopy(project, input, allocateReserves(param('muffeId'), change(), input));
  }),

  projectRequest('POST /muffen/:muffeId/reserve-allocation/confirm', confirmation, (call) => {
    const { project, param, read, change } = call;
    // The token is split off because the preview's input has none: applyPreviewed gets it
    // separately, and input keeps the shape that was previewed.
    const { token, ...input } = read(AllocationConfirmInput);
    return applyPreviewed(project, input, token, allocateReserves(param('muffeId'), change(), input));
  }),

  projectRequest('POST /muffen/:muffeId/reserve-allocation/release-preview', preview, (call) => {
    const { project, param, read, change } = call;
    const input = read(ReleaseInput);
    return previewOnCopy(project, input, releaseSplice(param('muffeId'), change(), input));
  }),

  projectRequest('POST /muffen/:muffeId/reserve-allocation/release-confirm', confirmation, (call) => {
    const { project, param, read, change } = call;
    const { token, ...input } = read(ReleaseConfirmInput);
    return applyPreviewed(project, input, token, releaseSplice(param('muffeId'), change(), input));
  }),
];
