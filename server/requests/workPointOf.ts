import { WorkObjectKind } from '../../src/core/contracts/work.ts';
import type { ProjectCall } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { findWorkObject, type WorkPoint } from '../records/findWorkObject.ts';

/** Finds the work object that a path names with ":kind" and ":objectId". */
export function workPointOf({ project, param }: ProjectCall): WorkPoint {
  const kind = found(WorkObjectKind.options.find((option) => option === param('kind')));
  const point = { kind, id: param('objectId') };
  found(findWorkObject(project, point));
  return point;
}
