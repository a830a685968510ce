/*
 * Connects the edit dialog to the editing code. The kind and id in the path become one reference,
 * which the handlers pass on to read an object, change it, or carry a technical correction from
 * preview to apply. Preview and apply build that correction with the same `correctObject` call;
 * apply also hands over the token from its body.
 */
import {
  ObjectEditInput,
  TechnicalApplyInput,
  TechnicalPreviewInput,
} from '../../src/core/contracts/editing.ts';
import { ENTITY_KINDS } from '../../src/core/contracts/enumerations.ts';
import { applyPreviewed, previewOnCopy } from '../changes/previewOnCopy.ts';
import { correctObject } from '../editing/correctObject.ts';
import { editInfo } from '../editing/editInfo.ts';
import { editObject } from '../editing/editObject.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import type { RecordRef } from '../views/objectReference.ts';

/** The requests of the edit dialog, which are the same for all kinds of objects. */
export const editRequests = [
  projectRequest('GET /edit/:kind/:objectId', {}, (call) =>
    editInfo(call.store, call.project, call.user, thingOf(call)),
  ),

  projectRequest('PATCH /edit/:kind/:objectId', { adminOnly: true }, (call) => {
    editObject(call.project, thingOf(call), call.change(), call.read(ObjectEditInput));
    return {};
  }),

  projectRequest('POST /edit/:kind/:objectId/preview', { adminOnly: true }, (call) => {
    const thing = thingOf(call);
    const input = call.read(TechnicalPreviewInput);
    return previewOnCopy(call.project, [thing, input], correctObject(thing, call.change(), input));
  }),

  projectRequest('POST /edit/:kind/:objectId/apply', { adminOnly: true }, (call) => {
    const thing = thingOf(call);
    // Taking `token` and `confirmed` out leaves the correction's own fields, so that apply passes
    // on the same pair of reference and input as the preview.
    const { token, confirmed: _, ...input } = call.read(TechnicalApplyInput);
    return applyPreviewed(call.project, [thing, input], token, correctObject(thing, call.change(), input));
  }),
];

/**
 * The kind must match an entry of `ENTITY_KINDS` exactly, including its case, as in `/edit/Kvz/…`.
 * For another spelling `find` gives undefined, which `found` has to deal with.
 */
function thingOf({ param }: ProjectCall): RecordRef {
  return { kind: found(ENTITY_KINDS.find((kind) => kind === param('kind'))), objectId: param('objectId') };
}
