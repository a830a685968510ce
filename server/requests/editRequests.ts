import { ObjectEditInput } from '../../src/core/contracts/editing.ts';
import { ENTITY_KINDS } from '../../src/core/contracts/enumerations.ts';
import { editInfo } from '../editing/editInfo.ts';
import { editObject } from '../editing/editObject.ts';
import type { ObjectName } from '../editing/openObject.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';

/** What the edit dialog reads and writes, alike for all kinds of objects. */
export const editRequests = [
  projectRequest('GET /edit/:kind/:objectId', {}, (call) =>
    editInfo(call.store, call.project, call.user, nameOf(call)),
  ),

  projectRequest('PATCH /edit/:kind/:objectId', { adminOnly: true }, (call) => {
    editObject(call.project, nameOf(call), call.change(), call.read(ObjectEditInput));
    return {};
  }),
];

function nameOf({ param }: ProjectCall): ObjectName {
  return { kind: found(ENTITY_KINDS.find((kind) => kind === param('kind'))), id: param('objectId') };
}
