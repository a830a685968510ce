import { findDirectionOfEnd } from './findDirectionOfEnd.ts';
import { hasCompletedSplice } from './findPlan.ts';
import type { CableEndRecord, CableRecord } from './network.ts';
import type { ProjectRecord } from './project.ts';

/** Whether work has been recorded for a cable: a drum, a splice, or work at one of its ends. */
export function hasCompletedWork(project: ProjectRecord, cable: CableRecord): boolean {
  return (
    cable.cableDrumId !== null ||
    cable.ends.some((end) => hasWorkAtEnd(project, cable, end)) ||
    hasCompletedSplice(project, cable)
  );
}

function hasWorkAtEnd(project: ProjectRecord, cable: CableRecord, end: CableEndRecord): boolean {
  if (end.marker !== null || end.markerIssue !== null || end.physicalLabelInstalled) return true;
  const direction = findDirectionOfEnd(project, cable, end);
  if (direction === undefined) return false;
  const { prepared, legacySpliced, cableLabelInstalled, cableLength } = direction;
  return prepared || legacySpliced || cableLabelInstalled || cableLength !== null;
}
