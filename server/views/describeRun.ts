import { cleanLabel } from '../../src/core/display/cleanLabel.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describePoint } from './describePoint.ts';

/** The objects at both ends of a cable, as text. */
export function describeRun(project: ProjectRecord, points: readonly WorkPoint[]): string {
  return points.map((point) => cleanLabel(describePoint(project, point).label, '')).join(' → ');
}
