import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { ObjectRemainingWork } from './remainingWork.ts';

interface Issue {
  readonly code: string;
  readonly active: boolean;
}

type Place = Pick<ObjectRemainingWork, 'object' | 'snapshot' | 'cables'>;

/**
 * The server's active issues of an object, without those that recorded work resolves: the server reports missing
 * readings and labels until they are delivered. Expects snapshot and cables with pending operations applied.
 */
export function findOpenIssues<Listed extends Issue>(issues: readonly Listed[], place: Place): Listed[] {
  return issues.filter(({ code, active }) => active && !isRecordedHere(code, place));
}

function isRecordedHere(code: string, { object, snapshot, cables }: Place): boolean {
  // An object without cables has a cable label of its own.
  if (cables.length === 0) {
    return code === 'CABLE_LABEL_MISSING' && isChanged(snapshot) && snapshot?.cableLabelInstalled === true;
  }
  if (!cables.some(isChanged)) return false;
  if (code === 'CABLE_LENGTH_MISSING') return cables.every(isMeasured);
  return code === 'CABLE_LABEL_MISSING' && cables.every((cable) => isLabelledAt(cable, object.id));
}

function isChanged(record: Pick<SnapshotData, 'local' | 'confirmedOverlay'> | null): boolean {
  return Boolean(record?.local || record?.confirmedOverlay);
}

export function isMeasured({ ends }: PackageCable): boolean {
  return ends.length > 1 && ends.every((end) => isMarked(end) && !end.markerIssue);
}

export function isMarked({ marker }: PackageCable['ends'][number]): boolean {
  return marker !== undefined && marker !== null && marker !== '';
}

/** Each cable end has its own label, which only matters at the object where the end lies. */
function isLabelledAt({ ends, endpoints = [] }: PackageCable, objectId: string): boolean {
  const here = ends.filter(({ side }) => endpoints[side === 'A' ? 0 : 1]?.id === objectId);
  return (here.length > 0 ? here : ends).every(
    ({ physicalLabelInstalled }) => physicalLabelInstalled !== false,
  );
}
