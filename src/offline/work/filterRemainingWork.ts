import type { WorkStatus } from '../../core/contracts/work.ts';
import { containsText } from '../../core/display/containsText.ts';
import { isMarkOf } from '../../core/display/formatCableMark.ts';
import { naturalCompare } from '../../core/display/naturalCompare.ts';
import type { ObjectRemainingWork } from './remainingWork.ts';
import { remainingWorkStatus } from './workStatus.ts';

export interface RemainingWorkFilter {
  readonly search?: string;
  readonly categories?: readonly string[];
  /** "all" requires every category, anything else at least one. */
  readonly match?: string;
  /** Whether to return only blocked objects. */
  readonly attention?: boolean;
  readonly status?: WorkStatus | '';
  readonly montageStatus?: string;
  /** "progress", "address", "updatedAt" or "status"; anything else sorts by label. */
  readonly sort?: string;
  /** "desc" reverses the order. */
  readonly order?: string;
}

export function filterRemainingWork(
  descriptions: readonly ObjectRemainingWork[],
  filter: RemainingWorkFilter,
): ObjectRemainingWork[] {
  const compare = comparisons[filter.sort ?? ''] ?? compareLabels;
  const direction = filter.order === 'desc' ? -1 : 1;
  return descriptions
    .filter((description) => isWanted(description, filter))
    .sort((a, b) => direction * compare(a, b));
}

function isWanted(description: ObjectRemainingWork, filter: RemainingWorkFilter): boolean {
  const { search = '', status, montageStatus, attention, categories = [], match } = filter;
  const currentStatus = remainingWorkStatus(description);
  const isFound =
    containsText(searchedTexts(description), search) ||
    description.cables.some(({ id }) => isMarkOf(search, id));
  if (!isFound) return false;
  if (status && currentStatus !== status) return false;
  if (montageStatus && description.snapshot?.status !== montageStatus) return false;
  if (attention && currentStatus !== 'BLOCKED') return false;
  if (categories.length === 0) return true;
  const open = new Set([...description.remaining, ...description.warnings].map(({ category }) => category));
  return match === 'all'
    ? categories.every((category) => open.has(category))
    : categories.some((category) => open.has(category));
}

/** Includes both notations of the label that screens use. */
function searchedTexts({ object: { label, address } }: ObjectRemainingWork) {
  return [label, label.replace(' · ', ' / '), address];
}

type Comparison = (a: ObjectRemainingWork, b: ObjectRemainingWork) => number;

const compareLabels: Comparison = (a, b) => naturalCompare(a.object.label, b.object.label);

const comparisons: Readonly<Record<string, Comparison | undefined>> = {
  progress: (a, b) => (a.object.progress.percent ?? -1) - (b.object.progress.percent ?? -1),
  address: (a, b) => naturalCompare(a.object.address ?? '', b.object.address ?? ''),
  updatedAt: (a, b) => timeOf(b) - timeOf(a),
  status: (a, b) => naturalCompare(remainingWorkStatus(a), remainingWorkStatus(b)),
};

function timeOf({ object }: ObjectRemainingWork): number {
  return Date.parse(object.updatedAt ?? '') || 0;
}
