import { cleanLabel } from '../../src/core/display/cleanLabel.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describePoint } from './describePoint.ts';

/** From where to where a cable runs. */
export function describeRun(project: ProjectRecord, points: readonly WorkPoint[]): string {
  return points.map((point) => cleanLabel(describePoint(project, point).label, '')).join(' → ');
}
